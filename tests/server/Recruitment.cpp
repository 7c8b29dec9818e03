#include "rules/shop/Recruitment.h"

#include <gmock/gmock.h>

#include "TestServer.h"
#include "rules/Commander.h"
#include "rules/Expense.h"
#include "rules/Holdings.h"
#include "rules/TankModel.h"
#include "rules/talk/Broadcast.h"
#include "server/Request.h"

namespace {

const Feature help{{"test.no_orders", [](Request& request) -> Outcome {
                      request.player().edit<Depot>().items.clear();
                      return done;
                    }}};

// A player who may be given what a draw costs.
class RecruitmentTest : public testing::Test {
 protected:
  RecruitmentTest() { take(client.play()); }

  int take(const Json& reply) {
    answer = reply;
    return TestClient::code(answer);
  }
  int draw(RecruitCard card, Draw draw) {
    return take(client.request("recruit.draw", "\"card\":" + std::to_string(int(card)) +
                                                   ",\"draw\":" + std::to_string(int(draw))));
  }
  int claim(int award) {
    return take(
        client.request("award.claim", R"("ladder":"recruitment","row":)" + std::to_string(award)));
  }
  void give(int64_t num, AwardType type, int what = 0) {
    take(client.request("test.gift", "\"num\":" + std::to_string(num) +
                                         ",\"type\":" + std::to_string(int(type)) +
                                         ",\"what\":" + std::to_string(what)));
  }
  AwardList awards() const {
    AwardList awards;
    Fields::read(answer["awards"], awards);
    return awards;
  }
  int64_t amount(AwardType type) const { return amountOf(player, type, test.now); }

  TestServer test;
  TestClient client{test};
  const Player& player = client.player;
  Json answer;
};

TEST_F(RecruitmentTest, AFreeDrawComesBackByTheServersClock) {
  for (const RecruitCard card : {RecruitCard::Field, RecruitCard::FiringLine}) {
    EXPECT_EQ(draw(card, Draw::Free), 0);
    EXPECT_EQ(awards().size(), 1u);
    EXPECT_EQ(draw(card, Draw::Free), codeOf(noFreeDraw));
    test.now += freeDrawWait(card) - 1;
    EXPECT_EQ(draw(card, Draw::Free), codeOf(noFreeDraw));
    test.now += 1;
    EXPECT_EQ(draw(card, Draw::Free), 0);
  }
}

TEST_F(RecruitmentTest, WhoTapsOnIsAskedBeforeSilverPaysInPlaceOfOrders) {
  const auto tap = [&] {
    return take(client.request(
        "recruit.draw", R"("card":)" + std::to_string(int(RecruitCard::Field)) + R"(,"draw":)" +
                            std::to_string(int(Draw::Single)) + R"(,"asks":true)"));
  };
  give(1'000'000, AwardType::Silver);
  give(1, AwardType::Item, int(recruitOrder));
  while (ordersOf(player) > 0) EXPECT_EQ(tap(), 0);  // a draw may bring one back
  const int64_t silver = amount(AwardType::Silver);
  EXPECT_EQ(tap(), codeOf(asksFirst));
  EXPECT_EQ(amount(AwardType::Silver), silver);
  EXPECT_EQ(draw(RecruitCard::Field, Draw::Single), 0);  // agreed to
  EXPECT_EQ(tap(), 0);
}

TEST_F(RecruitmentTest, TheFieldTakesOrdersAndThenSilver) {
  EXPECT_EQ(draw(RecruitCard::Field, Draw::Single), codeOf(shortOf(AwardType::Silver)));
  give(11, AwardType::Item, int(recruitOrder));
  EXPECT_EQ(draw(RecruitCard::Field, Draw::Ten), 0);
  EXPECT_EQ(awards().size(), 10u);
  const int64_t orders = ordersOf(player);
  EXPECT_GE(orders, 1) << "a draw may bring one back";
  const AwardEntry price = priceOf(player, RecruitCard::Field, Draw::Ten);
  ASSERT_EQ(price.type, AwardType::Silver);
  give(price.num, AwardType::Silver);
  const int64_t silver = amount(AwardType::Silver);
  EXPECT_EQ(draw(RecruitCard::Field, Draw::Ten), 0);
  EXPECT_EQ(amount(AwardType::Silver), silver - price.num);
  EXPECT_GE(ordersOf(player), orders) << "one kind pays for all";
  EXPECT_EQ(player.get<Recruitment>().lineDraws, 0);
  give(2 * price.num, AwardType::Silver);
  take(client.request("test.no_orders"));
  EXPECT_EQ(draw(RecruitCard::Field, Draw::Single), codeOf(noSilverDraws)) << "ten a day";
  test.now += days(1);
  EXPECT_EQ(draw(RecruitCard::Field, Draw::Single), 0);
  EXPECT_EQ(silverDrawsLeft(player, test.now), 9);
}

TEST_F(RecruitmentTest, ReinforcementsEarnEachMilestoneOnce) {
  EXPECT_EQ(draw(RecruitCard::FiringLine, Draw::Ten), codeOf(shortOf(AwardType::Diamond)));
  give(2700, AwardType::Diamond);
  EXPECT_EQ(claim(1), codeOf(awardNotEarned));
  EXPECT_EQ(draw(RecruitCard::FiringLine, Draw::Ten), 0);
  EXPECT_EQ(amount(AwardType::Diamond), 0);
  EXPECT_EQ(claim(2), codeOf(awardNotEarned));
  EXPECT_EQ(claim(1), 0);
  EXPECT_EQ(awards(), (AwardList{{1, AwardType::Tank, 37}}));
  EXPECT_EQ(claim(1), codeOf(awardClaimed));
  EXPECT_EQ(claim(6), codeOf(notUnderstood));
}

TEST_F(RecruitmentTest, AllHearOfAnOrangeTank) {
  give(27'000, AwardType::Diamond);
  TestClient far(test, std::string(32, 'f'));
  far.play("远方", 2);
  size_t orange = 0, common = 0;
  for (int i = 0; i < 10; ++i) {
    draw(RecruitCard::FiringLine, Draw::Ten);
    for (const AwardEntry& award : awards()) {
      const auto& tank = shippedTables().of<TankModel>().at(TankId{award.id});
      const bool rare = tank.quality == QualityType::Orange || tank.id == TankId{121};
      orange += rare;
      common = rare ? 0 : common + 1;
    }
  }
  EXPECT_GT(orange, 0u);
  EXPECT_EQ(player.get<Recruitment>().commonInRow, int(common));
  EXPECT_TRUE(far.pushes.empty());
  ASSERT_EQ(client.pushes.size(), orange);
  Broadcast news;
  Fields::read(client.pushes.front()["content"], news);
  EXPECT_THAT(news.parameters, testing::ElementsAre("指挥官", testing::_));
}

TEST_F(RecruitmentTest, OnlyWhatIsOfferedCanBeDrawn) {
  give(100'000, AwardType::Diamond);
  for (const auto& [card, kind] : {std::pair{0, 1}, {3, 1}, {1, 2}, {2, -1}, {2, 100}}) {
    EXPECT_EQ(draw(RecruitCard(card), Draw(kind)), codeOf(notUnderstood)) << card << ' ' << kind;
  }
}

}  // namespace
