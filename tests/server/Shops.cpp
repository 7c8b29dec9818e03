#include "rules/shop/Shops.h"
#include "rules/talk/Broadcast.h"

#include <set>

#include "TestServer.h"
#include "rules/Commander.h"

namespace {

ShopVisit visitOf(const Player& player, Time now) {
  return {shippedTables(), player, now};
}

TEST(BlackMarket, OffersFourOtherTanksEachDayAndTheSameAllDayLong) {
  Player player;
  player.edit<Commander>().id = PlayerId{12};
  std::set<int> seen;
  for (int day = 0; day < 60; ++day) {
    const Time morning = startOfDay(20'000 + day);
    std::set<int> tanks, offers, later;
    for (const Offer& offer : blackMarket.offers(visitOf(player, morning))) {
      offers.insert(offer.id);
      tanks.insert(offer.award.front().id);
      EXPECT_LT(offer.price.front().num, offer.oldPrice);
    }
    for (const Offer& offer : blackMarket.offers(visitOf(player, morning + hours(24) - 1))) {
      later.insert(offer.id);
    }
    EXPECT_EQ(tanks.size(), 4u);
    EXPECT_EQ(offers, later);
    seen.insert(offers.begin(), offers.end());
  }
  EXPECT_GT(seen.size(), 40u);  // of 60 that there are
  for (const BroadcastModel& news : shippedTables().of<BroadcastModel>()) {
    if (news.event == BroadcastModel::Event::BoughtInMarket) seen.erase(news.object);
  }
  EXPECT_TRUE(seen.empty()) << "nobody would learn of a purchase of " << *seen.begin();
}

TEST(BlackMarket, RoundsHalfAPieceOfIronUpAndTellsTheCity) {
  // A price of 4550 at 0.85 is 3867.5.
  for (int day = 0; day < 2000; ++day) {
    Player player;
    player.edit<Commander>().id = PlayerId{1};
    const Time now = startOfDay(20'000 + day);
    const auto offer = blackMarket.offer(visitOf(player, now), 347);
    if (!offer) continue;
    EXPECT_EQ(offer->price, (AwardList{{3868, AwardType::OrangeIron, 0}}));

    TestServer test;
    test.now = now;
    TestClient client(test);
    client.play();
    client.request("test.gift", R"("num":10000,"type":8)");
    const char* purchase = R"("shop":"black_market","offer":347)";
    EXPECT_EQ(TestClient::code(client.request("offer.buy", purchase)), 0);
    ASSERT_FALSE(client.pushes.empty());
    EXPECT_NE(client.pushes.back().dump().find("\"8.5\""), std::string::npos);
    EXPECT_EQ(TestClient::code(client.request("offer.buy", purchase)), codeOf(soldOut));
    return;
  }
  FAIL() << "it is never offered";
}

TEST(TankFactory, TakesBothPricesOfAReputationTankOrNeither) {
  TestServer test;
  TestClient client(test);
  client.play();
  const char* purchase = R"("shop":"tank_factory","offer":1002)";
  client.request("test.gift", R"("num":6000,"type":8)");
  EXPECT_EQ(TestClient::code(client.request("offer.buy", purchase)),
            codeOf(shortOf(AwardType::Reputation)));
  client.request("test.gift", R"("num":1000000,"type":28)");
  EXPECT_EQ(TestClient::code(client.request("offer.buy", purchase)), 0);
  client.request("test.gift", R"("num":1000000,"type":28)");
  EXPECT_EQ(TestClient::code(client.request("offer.buy", purchase)),
            codeOf(shortOf(AwardType::OrangeIron)));  // 500 are left
}

// A former price is what players would pay elsewhere, or the discount is made up.
TEST(Shops, ShowNoFormerPriceAboveWhatAnOpenShopAsks) {
  Player player;
  player.edit<Commander>().id = PlayerId{1};
  const ShopVisit visit = visitOf(player, startOfDay(20'000));
  std::vector<Offer> regular;
  for (const Shop* shop : Shop::all()) {
    if (shop->terms().event) continue;
    for (const Offer& offer : shop->offers(visit)) {
      if (offer.oldPrice == 0 && offer.award.size() == 1 && offer.price.size() == 1)
        regular.push_back(offer);
    }
  }
  int compared = 0;
  for (const Shop* shop : Shop::all()) {
    for (const Offer& offer : shop->offers(visit)) {
      if (offer.oldPrice == 0) continue;
      const AwardEntry award = offer.award.front(), price = offer.price.front();
      for (const Offer& other : regular) {
        const AwardEntry same = other.award.front(), asked = other.price.front();
        if (same.type != award.type || same.id != award.id || asked.type != price.type) continue;
        ++compared;
        EXPECT_LE(offer.oldPrice * same.num, asked.num * award.num)
            << shop->terms().name << ' ' << offer.id;
      }
    }
  }
  EXPECT_GT(compared, 0);
}

}  // namespace
