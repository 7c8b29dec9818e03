#pragma once

#include <array>
#include <vector>

#include "rules/Ids.h"

using Places = std::array<TankId, 6>;  // the tank on each place of the formation, 0 for none

std::vector<TankId> fieldedTanks();                      // by place
std::vector<TankId> reserveTanks(const Places& places);  // all others, the strongest first

bool canAdvance(TankId tank);
