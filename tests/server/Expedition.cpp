/*
 * Tests the expedition, a road of numbered stops with enemies and chests that have to be taken in
 * order, through requests to a test server and through the rules directly. Two requests added here
 * prepare the player and set what a tank has lost, so that no check depends on how a fight turns
 * out. Losses are counted in ten-thousandths of a tank's hit points and stay with it from stop to
 * stop. Most tests set out first, since fights and boosts are refused before that.
 */
#include "rules/modes/Expedition.h"

#include <gmock/gmock.h>

#include <set>

#include "TestServer.h"
#include "rules/Holdings.h"
#include "rules/battle/FightRecord.h"
#include "server/Request.h"

namespace {

// Seven good tanks at level 40, whisky, and a way to wound them.
const Feature help{{"test.set_out",
                    [](Request& request) -> Outcome {
                      request.player().edit<Commander>().level = 40;
                      request.player().edit<Commander>().resources[AwardType::Whisky] = 1000;
                      auto& garage = request.player().edit<Garage>();
                      for (int slot = 0; slot < 7; ++slot) {
                        // Gives tanks 47 to 53. The first six fill the formation and 53 stays in
                        // the garage as the reserve that later tests call on.
                        const TankId tank{47 + slot};
                        garage.tanks[tank] = {.level = 60};
                        if (slot < 6) garage.formation[slot] = tank;
                      }
                      return done;
                    }},
                   {"test.lose", [](Request& request) -> Outcome {
                      // Overwrites the loss instead of adding to it, so 0 makes a tank whole again
                      // and 10000 makes it fall.
                      request.player().edit<Expedition>().lost[request.arg<TankId>("tank")] =
                          request.arg<int>("lost");
                      return done;
                    }}};

struct ExpeditionTest : testing::Test {
  ExpeditionTest() {
    client->play();
    client->request("test.set_out");
  }
  int code(const std::string& request, const std::string& arguments = "") {
    return TestClient::code(client->request(request, arguments));
  }
  Json fight(int stop, const std::string& tanks = "47,48,49,50,51,52") {
    return client->request("expedition.fight",
                           "\"stop\":" + std::to_string(stop) + ",\"tanks\":[" + tanks + "]");
  }
  // Replaces the client along with the restart, so that what is read afterwards comes from what
  // the server has kept. The new client takes over the last request id and goes on counting from
  // there.
  void restart() {
    const int64_t lastId = client->lastId;
    client.reset();
    test.restart();
    client = std::make_unique<TestClient>(test);
    client->lastId = lastId;
  }

  // Has to stand before the client, which is built from it and must be destroyed first.
  TestServer test;
  std::unique_ptr<TestClient> client = std::make_unique<TestClient>(test);
};

TEST_F(ExpeditionTest, LeadsPastTenEnemiesAndSixChests) {
  std::vector<int> chests;
  int stop = 0, enemies = 0;
  for (const RoadStop& what : roadOf(shippedTables())) {
    ++stop;
    if (what.chest) {
      chests.push_back(stop);
    } else {
      // Enemies have a numbering of their own that passes over the chests: stop 3 is a chest, so
      // stop 4 holds enemy 3.
      EXPECT_EQ(what.enemy, ++enemies);
    }
  }
  EXPECT_EQ(enemies, 10);
  EXPECT_THAT(chests, testing::ElementsAre(3, 6, 9, 11, 14, 16));
}

TEST_F(ExpeditionTest, IsTakenStopByStop) {
  EXPECT_EQ(TestClient::code(fight(1)), codeOf(notTheNextStop));  // not set out yet
  ASSERT_EQ(code("expedition.set_out"), 0);
  EXPECT_EQ(code("expedition.set_out"), codeOf(noAttemptLeft));
  EXPECT_EQ(TestClient::code(fight(2)), codeOf(notTheNextStop));
  EXPECT_EQ(TestClient::code(fight(1)), 0);
  EXPECT_EQ(TestClient::code(fight(2)), 0);
  EXPECT_EQ(TestClient::code(fight(3)), codeOf(notTheNextStop));  // a chest
  const Json chest = client->request("expedition.open_chest", "\"stop\":3");
  int64_t coins = 0;
  chest["awards"].each([&](auto&, const Json& award) {
    if (award["type"].integer() == static_cast<int>(AwardType::ExpeditionCoin)) {
      coins = award["num"].integer();
    }
  });
  EXPECT_EQ(coins, 100);
  EXPECT_EQ(chest["awards"].size(), 2);
  EXPECT_EQ(code("expedition.open_chest", "\"stop\":3"), codeOf(notTheNextStop));
}

TEST_F(ExpeditionTest, KeepsWhatTanksHaveLost) {
  client->request("expedition.set_out");
  fight(1);
  fight(2);
  // Clears whatever the two fights have cost, so that just the losses set below count.
  for (int tank = 47; tank <= 52; ++tank) {
    client->request("test.lose", "\"lost\":0,\"tank\":" + std::to_string(tank));
  }
  client->request("test.lose", R"("tank":48,"lost":4000)");
  client->request("test.lose", R"("tank":49,"lost":10000)");
  // Stop 4 can't be fought before the chest at stop 3 is opened.
  client->request("expedition.open_chest", "\"stop\":3");
  restart();
  EXPECT_EQ(TestClient::code(fight(4)), codeOf(tankHasFallen));
  // Tank 53 takes the place of the fallen 49, at index 2; the wounded 48 stays at index 1.
  const Json fought = fight(4, "47,48,53,50,51,52");
  ASSERT_EQ(TestClient::code(fought), 0);
  FightRecord record;
  Fields::read(fought["fight"], record);
  const Fighter& wounded = *record.attacker.formation[1];
  // A loss of 4000 is 40 percent: a tank with 5000 hit points enters the fight with 2000 lost.
  EXPECT_EQ(wounded.lostHp, wounded.attributes[AttributeType::Hp] * 4000 / 10000);
  EXPECT_EQ(record.attacker.formation[2]->lostHp, 0);  // has stayed behind till now
}

TEST_F(ExpeditionTest, ReservesTakeTheEmptyPlaces) {
  ASSERT_EQ(code("expedition.set_out"), 0);
  client->request("test.lose", "\"tank\":48,\"lost\":" + std::to_string(wholeTank));
  const TankPlaces team = expeditionTeam(client->player);
  // The fallen tank leaves an empty place in the team, shown as TankId{}.
  EXPECT_THAT(team, testing::Contains(TankId{}));
  const TankPlaces filled = withReserves(shippedTables(), client->player, team);
  EXPECT_THAT(filled, testing::Not(testing::Contains(testing::AnyOf(TankId{}, TankId{48}))));
  EXPECT_THAT(filled, testing::Contains(TankId{53}));
  // A full team comes back unchanged, so filling it twice does no harm.
  EXPECT_EQ(withReserves(shippedTables(), client->player, filled), filled);
}

TEST_F(ExpeditionTest, RevivesTheFallenForWhisky) {
  client->request("expedition.set_out");
  EXPECT_EQ(code("expedition.revive", "\"tank\":47"), codeOf(tankStillFights));
  client->request("test.lose", R"("tank":47,"lost":10000)");
  const Json revived = client->request("expedition.revive", "\"tank\":47");
  // Whisky is resource 10. The first revival costs 100 of the 1000, and the second costs 200,
  // which leaves 700.
  EXPECT_EQ(revived["changes"]["commander"]["resources"]["10"].integer(), 900);
  client->request("test.lose", R"("tank":48,"lost":10000)");
  const Json second = client->request("expedition.revive", "\"tank\":48");
  EXPECT_EQ(second["changes"]["commander"]["resources"]["10"].integer(), 700);
  EXPECT_EQ(TestClient::code(fight(1)), 0);
}

TEST_F(ExpeditionTest, BoostsUntilItStartsAnew) {
  EXPECT_EQ(code("expedition.boost", "\"boost\":0"), codeOf(noExpedition));
  client->request("expedition.set_out");
  // Really fights the stop, so it can be called once for each, in order. It returns the attack of
  // the first tank as the fight recorded it.
  const auto attack = [&](int stop) {
    FightRecord record;
    Fields::read(fight(stop)["fight"], record);
    return record.attacker.formation[0]->attributes[AttributeType::Attack];
  };
  const int64_t plain = attack(1);
  EXPECT_EQ(code("expedition.boost", "\"boost\":0"), 0);
  // Works in whole numbers: with an attack of 1005 and a step of 10 the boost adds 100, not 100.5.
  EXPECT_EQ(attack(2), plain + plain * boostStep(Boost::Attack) / 100);
  EXPECT_EQ(code("expedition.boost", "\"boost\":6"), codeOf(notUnderstood));
  // A new day brings a new attempt. Stops 1 and 2 are beaten by now, so the chest at stop 3 is
  // within reach, and setting out again hands over its two awards.
  test.now += days(1);
  // The chest that was reached isn't lost.
  EXPECT_EQ(client->request("expedition.set_out")["awards"].size(), 2);
  // Nor do those stay at home who had fallen.
  EXPECT_EQ(expeditionTeam(client->player), client->player.get<Garage>().formation);
  EXPECT_EQ(attack(1), plain);
}

// A player with a weak formation but good tanks at home meets enemies for the good ones.
TEST(ExpeditionRoad, MeasuresAllTanksOfThePlayer) {
  Player player;
  auto& garage = player.edit<Garage>();
  for (int tank = 47; tank < 53; ++tank) garage.tanks[TankId{tank}] = {.level = 50};
  const int64_t power = expeditionPower(shippedTables(), player);
  // Leaves one tank in the formation and five at home; the power must stay the same.
  garage.formation = {TankId{47}};
  EXPECT_EQ(expeditionPower(shippedTables(), player), power);
  // A fixed seed draws the same road each time.
  Random random(1);
  const auto road = drawRoad(shippedTables(), power, 50, random);
  ASSERT_EQ(road.size(), 10);
  EXPECT_TRUE(road.back().isBoss);
  std::set<std::string> names;
  for (const RoadEnemy& enemy : road) names.insert(stageOf(shippedTables(), enemy).name);
  // A set drops duplicates, so ten names mean that no two enemies share one.
  EXPECT_EQ(names.size(), 10);
}

}  // namespace
