/*
 * Checks powerMissing against oddsOf: an attacker who gains the missing power should win about 60
 * percent of the fights, give or take 6 points.
 */
#include "rules/garage/Odds.h"

#include <gtest/gtest.h>

#include "rules/garage/ModelPlayer.h"
#include "rules/garage/TankStrength.h"
#include "tests/rules/Shipped.h"

namespace {

Formation grown(Formation formation, double times) {
  using enum AttributeType;
  for (auto& tank : formation) {
    for (const auto type : {Attack, Defence, Hp}) {
      tank->attributes[type] = int64_t(double(tank->attributes[type]) * times);
    }
  }
  return formation;
}

TEST(Odds, TheMissingPowerFallsAsTheAttackerGrowsAndSufficesThen) {
  const Tables& tables = shippedTables();
  const Formation own = modelFormation(tables, 60, Care::Steady);
  const Formation enemy = modelFormation(tables, 70, Care::Steady);
  int64_t last = std::numeric_limits<int64_t>::max();
  // The goal is set once, for the attacker before any growth; power gained later must come off the
  // missing part by the same amount.
  const double needed = double(fightPower(own) + powerMissing(tables, own, enemy));
  for (const double times : {1., 1.001, 1.002, 1.005, 1.01, 1.02, 1.03, 1.05, 1.08, 1.535}) {
    const Formation attacker = grown(own, times);
    const int64_t missing = powerMissing(tables, attacker, enemy);
    EXPECT_LT(missing, last) << times;
    last = missing;
    const double power = double(fightPower(attacker));
    EXPECT_NEAR((power + double(missing)) / needed, 1, 0.001) << times;  // also shortly before it
    // Grows three attributes by the ratio of the powers: 1000 with 250 missing gives a factor of
    // 1.25.
    const Formation enough = grown(attacker, (power + double(missing)) / power);
    EXPECT_NEAR(oddsOf(tables, enough, enemy, 1000), 60, 6) << times;
  }
  EXPECT_GT(last, 0);
  EXPECT_EQ(powerMissing(tables, grown(own, 3), enemy), 0);
}

}  // namespace
