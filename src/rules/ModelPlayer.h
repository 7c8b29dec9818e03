#pragma once

#include <array>

#include "rules/Battle.h"
#include "rules/Player.h"
#include "rules/Tables.h"

// How much of what a level offers the player has made use of.
enum class Care {
  Careless,  // fights on: no advancing, equipment and technology far behind
  Steady,    // keeps up, a little behind
  Thorough,  // strengthens all that the level allows before fighting on
};

// Tank ids by slot, 0 for an empty one.
using TankLine = std::array<int, formationSlots>;

constexpr TankLine firstTanks = {18, 19, 0, 13, 0, 0};  // with which every player starts
const TankLine& tanksAt(int level);                     // that a player has by then

// Gives the player what somebody has who has just reached the commander level. When tanks and
// equipment are replaced follows the campaign's rewards and the recruiting pools.
void becomeModel(const Tables& tables, Player& player, int level, Care care, const TankLine& tanks);

// Such a player's formation.
Formation modelFormation(const Tables& tables, int level, Care care, const TankLine& tanks);
