/*
 * Checks the promises on the VIP pages against the rules that grant them, and the search for the
 * next level that brings more of something.
 */
#include "rules/Vip.h"

#include <gtest/gtest.h>

#include "Shipped.h"
#include "rules/campaign/Campaign.h"

namespace {

TEST(Vip, APageTellsOnlyWhatItsLevelAdds) {
  const Tables& tables = shippedTables();
  for (const VipLevel& level : tables.of<VipLevel>()) {
    // The free attempts a mode gives decide how many can be bought, so a general promise holds if
    // a mode with 1, 3, 5 or 10 of them gains.
    const auto addsAttempts = [&](int free) {
      return attemptsForSale(tables, level.id, free) > attemptsForSale(tables, level.id - 1, free);
    };
    for (const std::string& line : level.privileges) {
      if (line.starts_with("精英关卡")) {
        const int wins = eliteWinsPerDay(level.id);
        EXPECT_GT(wins, eliteWinsPerDay(level.id - 1)) << level.id;
        EXPECT_EQ(line, "精英关卡每日可胜利" + std::to_string(wins) + "次");
      } else if (line.starts_with("各玩法")) {
        EXPECT_TRUE(addsAttempts(1) || addsAttempts(3) || addsAttempts(5) || addsAttempts(10))
            << level.id;
      }
    }
  }
}

TEST(Vip, NamesTheLevelThatBringsMore) {
  // Turns the null of a search without result into 0, so 0 means that no higher level brings more.
  const auto next = [](int level, const std::function<int(int)>& amount) {
    const VipLevel* more = nextVipWithMore(shippedTables(), level, amount);
    return more ? more->id : 0;
  };
  EXPECT_EQ(next(0, eliteWinsPerDay), 2);
  EXPECT_EQ(next(2, eliteWinsPerDay), 4);
  EXPECT_EQ(next(12, eliteWinsPerDay), 0);
  const auto ofOne = [](int level) { return attemptsForSale(shippedTables(), level, 1); };
  // The first level that adds anything is named, however far off: here 8.
  EXPECT_EQ(next(0, ofOne), 8);
}

}  // namespace
