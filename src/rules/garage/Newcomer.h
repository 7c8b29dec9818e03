#pragma once

#include <optional>

#include "rules/Ids.h"

class Player;
class Tables;

// A tank that would strengthen the formation if it were made ready: with the place, equipment and
// crew of a weaker one, or with pieces from the store if it has a place; and with lessons.
struct Newcomer {
  TankId tank{};
  TankId instead{};     // whose place it takes, 0 if it has one
  bool isBare = false;  // the place has no equipment, though there are pieces in store
  int cards = 0;        // experience cards that bring it to the level of the others
};
std::optional<Newcomer> findNewcomer(const Tables& tables, const Player& player);

// The fielded tank that this one from the bench would surpass at the same level, or none.
TankId surpassedBy(const Tables& tables, const Player& player, TankId tank);

// The cards that bring a tank to the highest level in the formation, or as near as those in store.
// The tank whose place it takes doesn't count.
int cardsToCatchUp(const Player& player, TankId tank, TankId instead = {});
