/*
 * Checks what depends on time, which is energy and daily counts, and the table of levels. The time
 * is passed in as a number, so no test waits or reads the real clock. Energy is kept as an amount
 * with its time, and energyOf works out what has recovered since then.
 */
#include "rules/Commander.h"

#include <gtest/gtest.h>

#include "Shipped.h"
#include "rules/Attempts.h"

namespace {

TEST(Energy, RecoversOneEveryFourMinutesUpToTheCap) {
  Commander commander{.level = 1, .energy = 100, .energyTime = 0};
  // Energy was full, so recovery starts with this spending and not at 0: the 91st comes at 1000 +
  // 240, and the 100th at 1000 + 10 * 240 = 3400.
  changeEnergy(commander, -10, 1000);
  struct {
    Time now;
    int64_t energy;
  } const cases[] = {{900, 90},  {1000, 90},  {1239, 90},  {1240, 91},
                     {3399, 99}, {3400, 100}, {99999, 100}};
  for (const auto& [now, energy] : cases) EXPECT_EQ(energyOf(commander, now), energy) << now;
  EXPECT_EQ(nextEnergy(commander, 1250), 1480);
  EXPECT_EQ(nextEnergy(commander, 3400), std::nullopt);
}

TEST(Energy, SpendingKeepsWhatHasPartlyRecovered) {
  Commander commander{.level = 1, .energy = 50, .energyTime = 0};
  changeEnergy(commander, -5, 239);
  // The unit begun at 0 is complete at 240; had spending restarted the clock, it would come at
  // 479.
  EXPECT_EQ(energyOf(commander, 240), 46);
}

TEST(Energy, MayExceedTheCapButDoesNotGrowThere) {
  Commander commander{.level = 1, .energy = 50, .energyTime = 0};
  changeEnergy(commander, 500, 0);
  EXPECT_EQ(energyOf(commander, days(1)), 550);
}

TEST(Levels, EachNeedsMoreThanTheLast) {
  int64_t last = 0;
  int level = 0;
  for (const auto& row : shippedTables().of<LevelRow>()) {
    EXPECT_EQ(row.id, ++level);
    EXPECT_GT(row.exp, last);
    ASSERT_EQ(row.award.size(), 1u);
    last = row.exp;
  }
  EXPECT_EQ(level, 166);
  EXPECT_EQ(shippedTables().of<LevelRow>().at(20).exp, 29091);
  EXPECT_EQ(last, 1459402);
}

TEST(GameDay, TurnsAtItsHourInChina) {
  const Time midnight = startOfDay(20000);  // Chinese time
  EXPECT_EQ(hourOf(midnight), 0);
  EXPECT_EQ(dayOf(midnight - 1), 19999);
  EXPECT_EQ(dayOf(midnight), 20000);
  EXPECT_EQ(dayOf(midnight + hours(5) - 1, 5), 19999);
  EXPECT_EQ(dayOf(midnight + hours(5), 5), 20000);
  DailyCount count;
  count.add(midnight, 2);
  EXPECT_EQ(count.today(midnight + hours(23)), 2);
  EXPECT_EQ(count.today(midnight + days(1)), 0);
  const auto always = [](const Tables&, const Player&, Time) { return std::optional<Refusal>(); };
  // The plus turns the lambda into a function pointer and the star gives the function itself; its
  // empty result means no refusal.
  const AttemptTerms terms{.free = 3, .hour = 21, .whyNotNow = *+always};
  Attempts attempts;
  attempts.spend(terms, midnight + hours(21) - 1);
  EXPECT_EQ(attempts.left(terms, midnight), 2) << "the same day began yesterday at 21 o'clock";
  EXPECT_EQ(attempts.left(terms, midnight + hours(21)), 3);
}

}  // namespace
