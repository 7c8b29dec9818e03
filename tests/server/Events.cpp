// Single events; EventYear.cpp plays all of them.
#include <gmock/gmock.h>

#include "EventYear.h"
#include "rules/Commander.h"
#include "rules/Holdings.h"
#include "rules/Mail.h"
#include "rules/Notice.h"
#include "rules/daily/Supply.h"
#include "rules/event/ArmyAssault.h"
#include "rules/event/FirstPay.h"
#include "rules/event/GrowthFund.h"
#include "rules/event/HeadquartersSupport.h"
#include "rules/event/VisitGeneral.h"

namespace {

// Each test starts with its own server and a player who has already entered, because EventYear's
// constructor runs first.
struct Events : EventYear, testing::Test {
  int claim(const std::string& ladder, int row) {
    return request("award.claim", "\"ladder\":\"" + ladder + "\",\"row\":" + std::to_string(row));
  }
  int64_t amount(AwardType type) { return amountOf(player, type, test.now); }
  // Stays where it is if the event runs already, unlike waitFor, which moves on at least to the
  // next day.
  void until(const TimedEvent& event) {
    while (!event.run(shippedTables(), player, test.now)) nextDay();
  }
  // Takes two requests: the order returns an id, and the confirmation sends that id back as its
  // receipt.
  void recharge() {
    const Json order = client.request("recharge.order", R"("product":"pq6")");
    EXPECT_EQ(
        request("recharge.confirm", "\"receipt\":\"" + std::string(order["order"].text()) + '"'),
        0);
  }
};

TEST_F(Events, TheFirstRechargeBringsItsGiftOnce) {
  EXPECT_EQ(claim("first_pay", 1), 2911);
  recharge();
  EXPECT_EQ(claim("first_pay", 1), 0);
  EXPECT_EQ(claim("first_pay", 1), codeOf(awardClaimed));
}

// Wealth alone doesn't open the fund, and neither does a high level: VIP has to reach fundVip,
// which the recharges bring about. The balance is read after them, so that the later sums hold
// just the price and the 200 diamonds of the first row.
TEST_F(Events, TheGrowthFundPaysForLevelsAlreadyReached) {
  request("test.wealth");
  EXPECT_EQ(request("growth_fund.buy"), codeOf(vipTooLow));
  request("test.exp", R"("count":10000000)");
  EXPECT_EQ(claim("growth_fund", 1), 2987);
  while (player.get<Commander>().vip < fundVip) recharge();
  const int64_t diamonds = amount(AwardType::Diamond);
  EXPECT_EQ(request("growth_fund.buy"), 0);
  EXPECT_EQ(amount(AwardType::Diamond), diamonds - fundPrice);
  EXPECT_EQ(request("growth_fund.buy"), codeOf(fundBought));
  EXPECT_EQ(claim("growth_fund", 1), 0);
  EXPECT_EQ(amount(AwardType::Diamond), diamonds - fundPrice + 200);
}

TEST_F(Events, HeadquartersSendsOneConsignmentADay) {
  EXPECT_EQ(request("headquarters_support.claim"), codeOf(supportOnTheWay));
  // Jumps straight to the arrival; after the claim the next consignment is on its way and a second
  // claim is refused.
  test.now = arrivalOf(player);
  const int64_t diamonds = amount(AwardType::Diamond);
  EXPECT_EQ(request("headquarters_support.claim"), 0);
  EXPECT_EQ(amount(AwardType::Diamond), diamonds + 20);
  EXPECT_EQ(request("headquarters_support.claim"), codeOf(supportOnTheWay));
  // Tries the edges of the rows: level 10 still belongs to row 1 and level 11 to row 2, while
  // level 166 stays with row 10, as level 100 does.
  for (const auto& [level, row] : {std::pair{10, 1}, {11, 2}, {100, 10}, {166, 10}}) {
    EXPECT_EQ(consignmentFor(shippedTables(), level).id, row) << "level " << level;
  }
}

TEST_F(Events, AVisitCostsWhatItSaysAndTheEventsEndRefusesIt) {
  const std::string visit = R"("shop":"visit_general","offer":3)";
  until(visitGeneral);
  request("test.wealth");
  const int64_t diamonds = amount(AwardType::Diamond), iron = amount(AwardType::OrangeIron);
  EXPECT_EQ(request("offer.buy", visit), 0);
  EXPECT_EQ(amount(AwardType::Diamond), diamonds - 100);
  EXPECT_EQ(amount(AwardType::OrangeIron), iron + 12);
  // The end is the first moment at which the event no longer runs, so the same purchase is refused
  // and the balance stays at 100 below the start.
  test.now = visitGeneral.run(shippedTables(), player, test.now)->end;
  EXPECT_EQ(request("offer.buy", visit), codeOf(eventOver));
  EXPECT_EQ(amount(AwardType::Diamond), diamonds - 100);
}

TEST_F(Events, TheirBeginningIsToldOnce) {
  // Kept as a reference, so that each check below sees the notices as they are after the latest
  // request.
  const auto& unseen = player.get<Notices>().unseen;
  EXPECT_TRUE(unseen.empty()) << "to a newcomer everything is new";
  for (int day = 0; day < 7; ++day) nextDay();
  EXPECT_TRUE(unseen.empty()) << "nobody is told of what the list doesn't show yet";
  request("test.exp", R"("count":290000)");
  for (int day = 0; day < 7 && unseen.empty(); ++day) nextDay();
  ASSERT_EQ(unseen.size(), 1u);
  EXPECT_EQ(unseen.begin()->second.kind, NoticeKind::News);
  // The key tells whether the notice is still the same one; a size of 1 alone would also fit a new
  // notice that had replaced it.
  const int64_t told = unseen.begin()->first;
  nextDay();
  ASSERT_EQ(unseen.size(), 1u);
  EXPECT_EQ(unseen.begin()->first, told);
}

TEST_F(Events, SuppliesEarnPacksAndAPlaceThatPaysSilver) {
  until(armyAssault);
  test.now = startOfDay(dayOf(test.now), 12);
  request("test.wealth");
  for (int i = 0; i < mostSupplies; ++i) EXPECT_EQ(request("supply.take"), 0);
  EXPECT_EQ(claim("army_assault_pack", 10), 0);
  EXPECT_FALSE(player.get<Depot>().items.contains(ItemId{91})) << "packs open by themselves";
  // Read before the day changes, as the silver expected below depends on the level at which the
  // supplies were taken.
  const int level = player.get<Commander>().level;
  test.now = startOfDay(dayOf(test.now) + 1, 8);
  refresh();
  const auto& mails = player.get<Mailbox>().mails;
  // Found by its body, because other mails may have come in the same night.
  const auto mail =
      std::ranges::find_if(mails, [](const auto& entry) { return entry.second.body == 6071; });
  ASSERT_NE(mail, mails.end());
  EXPECT_EQ(mail->second.parameters, (std::vector<std::string>{"100", "1"}));
  EXPECT_EQ(mail->second.awards,
            (AwardList{{mostSupplies * silverOfSupply(level) * 2, AwardType::Silver, 0}}));
}

}  // namespace
