#include "rules/garage/ModelPlayer.h"

#include <gtest/gtest.h>

#include "rules/Commander.h"
#include "rules/Holdings.h"
#include "rules/garage/TankStrength.h"
#include "tests/rules/Shipped.h"

namespace {

int64_t powerOf(int level, Care care) {
  return fightPower(modelFormation(shippedTables(), level, care));
}

TEST(ModelPlayers, GrowWithLevelAndCare) {
  const int highest = highestLevel(shippedTables());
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

}  // namespace
