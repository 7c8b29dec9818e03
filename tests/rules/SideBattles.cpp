#include <gtest/gtest.h>

#include <functional>

#include "rules/ClassicBattle.h"
#include "rules/ModelPlayer.h"
#include "rules/Random.h"
#include "tests/rules/Shipped.h"

namespace {

// How often a model player of that level wins.
double winRate(const std::function<FightRecord(Formation)>& makeFight, int level, Care care) {
  constexpr int kFights = 60;
  FightRecord record = makeFight(modelFormation(shippedTables(), level, care, tanksAt(level)));
  int won = 0;
  for (record.seed = 1; record.seed <= kFights; ++record.seed) {
    won += fight(shippedTables(), record).winner == Side::Attacker;
  }
  return double(won) / kFights;
}

TEST(ClassicBattles, CanBeWonByWhoeverKeepsUp) {
  for (const ClassicBattle& battle : shippedTables().of<ClassicBattle>()) {
    const auto fight = [&](Formation own) {
      return classicFight(shippedTables(), battle, {.formation = std::move(own)});
    };
    EXPECT_GE(winRate(fight, battle.level, Care::Steady), .6) << battle.id << battle.name;
  }
}

}  // namespace
