#pragma once

#include <vector>

#include "rules/Ids.h"

class Life;

// The six tanks that will be the strongest once they are trained, those for the front line first.
std::vector<TankId> bestTeam(const Life& life);
