/*
 * Draws 20,000 times from one pool and checks the quality of the tanks and how far inRow counts.
 */
#include "rules/shop/Recruitment.h"

#include <gtest/gtest.h>

#include "rules/Random.h"
#include "rules/TankModel.h"
#include "tests/rules/Shipped.h"

namespace {

TEST(RecruitPools, TheFiringLineBringsGoodTanksAndARareOneInTheEnd) {
  const Tables& tables = shippedTables();
  Random random(1);
  int inRow = 0, longest = 0;
  for (int i = 0; i < 20'000; ++i) {
    // pickFrom changes inRow itself; over all draws the count must reach 10 but not pass it.
    const AwardList award = pickFrom(tables, RecruitCard::FiringLine, inRow, random);
    ASSERT_EQ(award.size(), 1u);
    ASSERT_EQ(award.front().type, AwardType::Tank);
    EXPECT_GE(tables.of<TankModel>().at(TankId{award.front().id}).quality, QualityType::Purple);
    longest = std::max(longest, inRow);
  }
  EXPECT_EQ(longest, 10);
}

}  // namespace
