#pragma once

#include <cstdint>
#include <vector>

#include "rules/Attributes.h"
#include "rules/Holdings.h"
#include "rules/Ids.h"
#include "rules/battle/Battle.h"

class Player;
class Tables;

// How strong a player's tank is. The server, the garage and every gain that a screen shows ask
// here; whatever strengthens tanks adds its bonus to the list in TankStrength.cpp.
Attributes attributesOf(const Tables& tables, const Player& player, TankId tank);

// The same tank in another state, to show what a level, an advancement or a reform would bring.
Attributes attributesOf(const Tables& tables, const Player& player, TankId tank,
                        const OwnedTank& state);

// Tells how strong the tank would be with another one's equipment and crew.
Attributes attributesWith(const Tables& tables, const Player& player, TankId tank,
                          const OwnedTank& state, TankId other);

// The same, apart by where it comes from: for the garage, which tells the player.
struct StrengthSource {
  const char* name;
  Attributes gain;
};
std::vector<StrengthSource> sourcesOf(const Tables& tables, const Player& player, TankId tank);

// By how much the tank's own attributes are multiplied, in thousandths.
constexpr int64_t reformFactor(int reforms) {
  return 1000 + 200 * reforms;
}
// By how much the next reform multiplies what they are now, in hundredths.
constexpr int64_t nextReformGain(int reforms) {
  return 100 * reformFactor(reforms + 1) / reformFactor(reforms);
}

int starOf(const Tables& tables, TankId tank, const OwnedTank& state);

// The tanks in the player's formation as they go into battle.
Formation formationOf(const Tables& tables, const Player& player);
// A battle mode with a formation of its own says which tanks stand where.
Formation formationOf(const Tables& tables, const Player& player, const TankPlaces& places);

int64_t fightPower(const Attributes& attributes);
int64_t fightPower(const Formation& formation);
