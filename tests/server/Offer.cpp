#include "server/Offer.h"

#include <gtest/gtest.h>

#include "TestServer.h"

namespace {

int64_t silverPrice = 100;
bool keeperRefuses = false;

const Shop shop{
    {.name = "test", .hour = 5}, [](const ShopVisit&) {
      const AwardList price{{silverPrice, AwardType::Silver, 0}};
      const AwardList award{{3, AwardType::Whisky, 0}};
      return std::vector<Offer>{
          {.id = 1, .award = award, .price = price},
          {.id = 2, .award = award, .price = price, .level = 2},
          {.id = 3, .award = award, .price = price, .vip = 1},
          {.id = 4, .award = award, .price = price, .most = 2},
          {.id = 5, .award = award, .price = price, .most = 2, .renewal = Renewal::Daily},
          {.id = 6, .award = award, .price = price, .most = 1, .renewal = Renewal::Monthly},
          {.id = 7, .award = award, .price = price, .closed = Refusal{2910}},
          {.id = 8,
           .award = award,
           .price = {{60, AwardType::Silver, 0}, {60, AwardType::Silver, 0}}},
      };
    }};

const ShopKeeper keeper{"test", [](Request&, const Offer&, int64_t) {
                          return keeperRefuses ? Outcome{soldOut} : done;
                        }};

class Offers : public testing::Test {
 protected:
  Offers() {
    silverPrice = 100;
    keeperRefuses = false;
    client.play();
    client.request("test.gift", R"("type":3,"num":1000)");
  }
  int buy(int offer, const std::string& count, const std::string& more = "") {
    return TestClient::code(client.request(
        "offer.buy",
        R"("shop":"test","offer":)" + std::to_string(offer) + ",\"count\":" + count + more));
  }
  int64_t silver() const { return amountOf(player, AwardType::Silver, test.now); }
  int64_t whisky() const { return amountOf(player, AwardType::Whisky, test.now); }

  TestServer test;
  TestClient client{test};
  const Player& player = client.player;
};

TEST_F(Offers, OnlyWhatIsAllowedChangesHandsAndForItsPrice) {
  const struct {
    int offer;
    const char* count;
    int code;
  } cases[] = {{1, "-1", 1001}, {1, "0", 1001},  {1, "1000", 1001}, {1, "99999999999999999", 1001},
               {1, "11", 1303}, {2, "1", 2812},  {3, "1", 2813},    {4, "3", 2811},
               {7, "1", 2910},  {99, "1", 2816}, {8, "9", 1303}};
  for (const auto& [offer, count, code] : cases) {
    EXPECT_EQ(buy(offer, count), code) << offer << " x " << count;
  }
  EXPECT_EQ(silver(), 1000);
  EXPECT_EQ(whisky(), 0);
  EXPECT_EQ(buy(1, "4"), 0);
  EXPECT_EQ(silver(), 600);
  EXPECT_EQ(whisky(), 12);
}

TEST_F(Offers, NobodyPaysAPriceThatTheyDidNotSee) {
  const char* seen = R"(,"price":[{"num":200,"type":3}])";
  silverPrice = 150;
  EXPECT_EQ(buy(1, "2", seen), 2814);
  silverPrice = 100;
  keeperRefuses = true;
  EXPECT_EQ(buy(4, "2", seen), 2811);
  EXPECT_EQ(silver(), 1000);
  keeperRefuses = false;
  EXPECT_EQ(buy(4, "2", seen), 0);  // the refused purchase didn't count
  EXPECT_EQ(silver(), 800);
}

TEST_F(Offers, LimitsEndWithTheirDayOrMonth) {
  constexpr Time tenth = 1'699'563'600;  // the 10th of November 2023, 5 o'clock in China
  test.now = tenth - 1;
  for (int offer : {4, 5}) EXPECT_EQ(buy(offer, "2"), 0);
  EXPECT_EQ(buy(6, "1"), 0);
  for (int offer : {4, 5, 6}) EXPECT_EQ(buy(offer, "1"), 2811) << offer;
  test.now = tenth;
  EXPECT_EQ(buy(5, "1"), 0);
  test.now = tenth + days(21) - 1;
  EXPECT_EQ(buy(6, "1"), 2811);
  test.now = tenth + days(21);
  EXPECT_EQ(buy(6, "1"), 0);
  EXPECT_EQ(buy(4, "1"), 2811);
}

}  // namespace
