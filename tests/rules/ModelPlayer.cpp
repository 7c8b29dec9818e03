/*
 * Checks that model players gain power with level and care, keep to the limits of their level, and
 * vary once a random taste is given. Their strength is compared by fightPower, with the player
 * built without a taste as the yardstick.
 */
#include "rules/garage/ModelPlayer.h"

#include <gtest/gtest.h>

#include "rules/Commander.h"
#include "rules/Holdings.h"
#include "rules/Random.h"
#include "rules/garage/TankStrength.h"
#include "tests/rules/Shipped.h"

namespace {

int64_t powerOf(int level, Care care) {
  return fightPower(modelFormation(shippedTables(), level, care));
}

TEST(ModelPlayers, GrowWithLevelAndCare) {
  const int highest = highestLevel(shippedTables());
  // Starts at 6 so that level - 5 is at least 1. Growth is checked over five levels, not from one
  // level to the next.
  for (int level = 6; level <= highest; ++level) {
    EXPECT_GT(powerOf(level, Care::Steady), powerOf(level - 5, Care::Steady)) << level;
    EXPECT_GT(powerOf(level, Care::Steady), powerOf(level, Care::Careless)) << level;
    EXPECT_GT(powerOf(level, Care::Thorough), powerOf(level, Care::Steady)) << level;
  }
}

TEST(ModelPlayers, HaveNothingThatTheirLevelForbids) {
  for (const int level : {1, 12, 40, 90, 166}) {
    Player player;
    becomeModel(shippedTables(), player, level, Care::Thorough);
    for (const auto& [id, tank] : player.get<Garage>().tanks) {
      EXPECT_LE(tank.level, tankLevelCap(level));
    }
    for (const auto& [id, piece] : player.get<Armoury>().pieces) {
      EXPECT_LE(piece.level, equipLevelCap(level));
    }
  }
}

TEST(ModelPlayers, DifferInTanksAndPower) {
  for (const int level : {20, 60, 140}) {
    std::set<TankPlaces> formations;
    std::set<int64_t> powers;
    for (uint64_t seed = 1; seed <= 10; ++seed) {
      Player player;
      Random taste(seed);
      becomeModel(shippedTables(), player, level, Care::Steady, taste);
      const int64_t power = fightPower(formationOf(shippedTables(), player));
      // A taste may move the power by up to a quarter from that of the model without one.
      EXPECT_NEAR(double(power) / double(powerOf(level, Care::Steady)), 1, .25) << level;
      formations.insert(player.get<Garage>().formation);
      powers.insert(power);
    }
    // Sets drop duplicates, so a size of 10 means that no two seeds gave the same.
    EXPECT_EQ(formations.size(), 10u) << level;
    EXPECT_EQ(powers.size(), 10u) << level;
  }
}

}  // namespace
