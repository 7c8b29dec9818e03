/*
 * Checks battles beside the campaign: that model players win the classic ones often enough, that
 * side stages don't fall off in strength, and which bunker floors have chests. Win rates come from
 * a fixed run of seeds, so they repeat.
 */
#include <gtest/gtest.h>

#include <functional>

#include "rules/garage/ModelPlayer.h"
#include "rules/garage/TankStrength.h"
#include "rules/modes/ClassicBattle.h"
#include "rules/modes/GoldBunker.h"
#include "tests/rules/Shipped.h"

namespace {

// How often a model player of that level wins.
double winRate(const std::function<FightRecord(Formation)>& makeFight, int level, Care care) {
  constexpr int kFights = 60;
  // The fight is set up once, and only its seed changes, from 1 to 60; a rate of .6 takes 36 wins.
  FightRecord record = makeFight(modelFormation(shippedTables(), level, care));
  int won = 0;
  for (record.seed = 1; record.seed <= kFights; ++record.seed) {
    won += fight(shippedTables(), record).winner == Side::Attacker;
  }
  return double(won) / kFights;
}

TEST(ClassicBattles, CanBeWonByPlayersWhoKeepUp) {
  for (const ClassicBattle& battle : shippedTables().of<ClassicBattle>()) {
    const auto fight = [&](Formation own) {
      return classicFight(shippedTables(), battle, {.formation = std::move(own)});
    };
    EXPECT_GE(winRate(fight, battle.level, Care::Steady), .6) << battle.id << battle.name;
  }
}

// Tanks differ a little from stage to stage; strength goes up.
TEST(SideStages, GrowWithTheirNumbers) {
  for (const char* mode : {"gold_bunker", "soul_road", "single_hero"}) {
    const auto& units = shippedTables().of<Monster>(std::string(mode) + "_monster");
    int64_t before = 0;
    int number = 0;
    for (const auto& stage : shippedTables().of<SideStage>(std::string(mode) + "_checkpoint")) {
      EXPECT_EQ(stage.id, ++number) << mode;
      const int64_t power = fightPower(formationOf(units, stage.enemies));
      // A stage may be slightly weaker than the one before: after a power of 1000, 901 passes and
      // 900 doesn't.
      EXPECT_GT(power, before * 9 / 10) << mode << ' ' << stage.id;
      before = power;
    }
  }
}

TEST(GoldBunker, HasAChestOnEveryTenthFloor) {
  for (int floor = 0; floor <= 410; ++floor) {
    EXPECT_EQ(shippedTables().of<BunkerChest>().find(floor) != nullptr,
              floor >= 10 && floor <= 400 && floor % 10 == 0)
        << floor;
  }
  const SideStage& deep = bunkerFloors(shippedTables()).at(344);
  // Fits six ids to a floor, as in the campaign: (344 - 1) * 6 + 1 = 2059.
  EXPECT_EQ(static_cast<int>(deep.enemies.front()), 2059);
}

}  // namespace
