#include "rules/Recharge.h"

#include "TestServer.h"
#include "rules/Ladder.h"

namespace {

struct Shopper : TestClient {
  using TestClient::TestClient;

  std::string order(const std::string& product) {
    return std::string(request("recharge.order", "\"product\":\"" + product + '"')["order"].text());
  }
  Json confirm(const std::string& receipt) {
    return request("recharge.confirm", "\"receipt\":\"" + receipt + '"');
  }
  static int64_t diamonds(const Json& answer) {
    AwardList awards;
    Fields::read(answer["awards"], awards);
    return awards.empty() ? 0 : awards.front().num;
  }
  int64_t buy(const std::string& product) { return diamonds(confirm(order(product))); }
  int claim(const std::string& ladder, int row) {
    return code(
        request("award.claim", "\"ladder\":\"" + ladder + "\",\"row\":" + std::to_string(row)));
  }
};

TEST(Recharge, EachProductGivesItsDiamondsAndOnceItsExtra) {
  TestServer test;
  Shopper client(test);
  client.play();
  EXPECT_EQ(client.buy("pq648"), 6480 + 7888);
  EXPECT_EQ(client.buy("pq648"), 6480);
  EXPECT_EQ(client.buy("pq6"), 60 + 60);
  EXPECT_EQ(client.buy("yk30"), 300);
  EXPECT_EQ(client.buy("yk25"), 250);  // of another build
}

TEST(Recharge, EachPaymentIsCreditedOnceAndOnlyToWhomItBelongs) {
  TestServer test;
  Shopper client(test);
  client.play();
  const std::string first = client.order("pq6"), second = client.order("pq6");
  Shopper other(test, std::string(32, 'o'));
  other.play("别人");
  const int unknown = codeOf(orderUnknown);
  EXPECT_EQ(TestClient::code(other.confirm(first)), unknown);
  EXPECT_EQ(TestClient::code(client.confirm("")), unknown);
  EXPECT_EQ(TestClient::code(client.confirm(std::string(32, '0'))), unknown);
  EXPECT_EQ(Shopper::diamonds(client.confirm(second)), 120);
  EXPECT_EQ(Shopper::diamonds(client.confirm(first)), 60);
  EXPECT_EQ(TestClient::code(client.confirm(first)), unknown);
}

TEST(Recharge, APaymentThatCannotBeCheckedNowIsConfirmedLater) {
  struct FarStore : TestStore {
    std::string paidOrder(const std::string& receipt) const override {
      return isReached ? receipt : throw std::runtime_error("the store isn't reached");
    }
    bool isReached = false;
  };
  TestServer test;
  const auto store = std::make_shared<FarStore>();
  test.store = store;
  test.restart();
  Shopper client(test);
  client.play();
  const std::string order = client.order("pq6");
  EXPECT_EQ(TestClient::code(client.confirm(order)), codeOf(serverFault));
  store->isReached = true;
  EXPECT_EQ(Shopper::diamonds(client.confirm(order)), 120);
}

TEST(Recharge, WithoutAStoreNothingIsSold) {
  TestServer test;
  test.store = nullptr;
  test.restart();
  Shopper client(test);
  client.play();
  EXPECT_EQ(TestClient::code(client.request("recharge.order", R"("product":"pq6")")),
            codeOf(storeClosed));
  EXPECT_EQ(TestClient::code(client.confirm("anything")), codeOf(storeClosed));
}

TEST(Recharge, RaisesTheVipLevelWhoseGiftsAreClaimedOnceAndAwardsDaily) {
  TestServer test;
  Shopper client(test);
  client.play();
  EXPECT_EQ(client.claim("vip_gift", 1), codeOf(awardNotEarned));
  client.buy("pq30");  // 300 diamonds reach level 2; the extra doesn't count
  EXPECT_EQ(client.claim("vip_gift", 1), 0);
  EXPECT_EQ(client.claim("vip_gift", 2), 0);
  EXPECT_EQ(client.claim("vip_gift", 2), codeOf(awardClaimed));
  EXPECT_EQ(client.claim("vip_gift", 3), codeOf(awardNotEarned));
  EXPECT_NE(client.claim("vip_gift", 0), 0);

  EXPECT_NE(client.claim("vip_daily", 1), 0);  // only the level that one holds
  EXPECT_EQ(client.claim("vip_daily", 2), 0);
  EXPECT_EQ(client.claim("vip_daily", 2), codeOf(awardClaimed));
  test.now += days(1);
  EXPECT_EQ(client.claim("vip_daily", 2), 0);
}

TEST(Recharge, AMonthCardPaysOnThirtyDaysAndIsProlonged) {
  TestServer test;
  Shopper client(test);
  client.play();
  const auto daysPaid = [&] {
    int paid = 0;
    for (; client.claim("month_card", 2) == 0; test.now += days(1)) {
      EXPECT_EQ(client.claim("month_card", 2), codeOf(awardClaimed));
      ++paid;
    }
    return paid;
  };
  EXPECT_EQ(daysPaid(), 0);
  client.buy("yk98");
  EXPECT_EQ(daysPaid(), 30);
  client.buy("yk98");
  client.buy("yk98");
  EXPECT_EQ(client.claim("month_card", 1), codeOf(awardNotEarned));
  EXPECT_EQ(daysPaid(), 60);
}

}  // namespace
