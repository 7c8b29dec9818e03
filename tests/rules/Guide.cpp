/*
 * Replays the guide's two battles with a new player and follows its steps from 0 to the end, so
 * that a change to rules or tables can't spoil the story unnoticed.
 */
#include "rules/campaign/Guide.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "rules/data/Tables.h"
#include "tests/rules/Shipped.h"

namespace {

const Tables& tables = shippedTables();

// The story needs these courses, whatever becomes of the battle rules.
TEST(Guide, BattlesGoAsTheStoryTells) {
  const BattleReport night = replay(tables, nightAttack(tables, Player{}));
  EXPECT_EQ(night.winner, Side::Attacker);
  EXPECT_EQ(night.rounds, 1);
  // The attacker's slots come first in `hp`, so this says that none of them ended at 0.
  EXPECT_EQ(std::count(night.hp.begin(), night.hp.begin() + formationSlots, 0), 0);
  const BattleReport fog = replay(tables, fogBattle(tables, Player{}));
  EXPECT_EQ(fog.winner, Side::Defender);
  EXPECT_GT(fog.hp[formationSlots + 1], 0);  // the white tank
}

TEST(Guide, StepsLeadOnToTheEndAndHaveLines) {
  const auto& steps = tables.of<GuideStep>();
  int step = 0;
  for (int number = 0; number < 18; ++number) {
    ASSERT_EQ(step, number);
    // Step 17 must lead to Guide::finished; the check above stops at a wrong link before it is
    // followed.
    step = steps.at(step).next;
  }
  EXPECT_EQ(step, Guide::finished);
  for (const GuideLine& line : tables.of<GuideLine>()) {
    EXPECT_TRUE(steps.find(line.step)) << line.key;
    EXPECT_EQ(line.isSpoken, !line.text.empty()) << line.key;
  }
}

}  // namespace
