#pragma once

#include <string>
#include <vector>

#include "rules/Holdings.h"

std::vector<TankId> fieldedTanks();                          // in the order of their places
std::vector<TankId> reserveTanks(const TankPlaces& places);  // all others, the strongest first

std::vector<TankId> allTanks();  // those in the field, then the others
bool canAdvance(TankId tank);
std::string whereaboutsOf(PieceId piece);  // "仓库里的", or on which tank
bool canCarryBetter(TankId tank);          // equipment that lies in store
bool canSeatBetter(TankId tank);           // crew that serves in no tank of the formation
TankId tankToReplace();  // the weakest in the field, if a stronger one is in reserve
int64_t powerOf(TankId tank);
int64_t powerInstead(TankId tank, TankId other);  // with the equipment and crew of that one
int64_t formationPower();                         // of the player
std::string nameOf(TankId tank);
