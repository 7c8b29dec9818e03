#include <gtest/gtest.h>

#include "TestServer.h"
#include "rules/ClassicBattle.h"
#include "rules/FightRecord.h"
#include "rules/FightSupplies.h"
#include "rules/Inspection.h"
#include "rules/Invasion.h"
#include "rules/ModelPlayer.h"
#include "rules/Unlocks.h"
#include "server/Request.h"

namespace {

// A strong player of a level, with some diamonds and silver.
const Feature help{
    {"test.become", [](Request& request) -> Outcome {
       const int level = request.arg<int>("level");
       Player& player = request.player();
       becomeModel(request.tables(), player, level, Care::Thorough, tanksAt(level));
       auto& commander = player.edit<Commander>();
       commander.vip = request.arg<int>("vip", 0);
       commander.resources = {{AwardType::Diamond, 1000}, {AwardType::Silver, 1'000'000}};
       return done;
     }}};

struct SideBattles : testing::Test {
  SideBattles() { player.apply(client->play()["state"]); }

  // The player's state follows the answers, as a client's does.
  Json request(const std::string& name, const std::string& arguments = "") {
    const Json answer = client->request(name, arguments);
    if (answer["changes"].exists()) player.apply(answer["changes"]);
    return answer;
  }
  int code(const std::string& name, const std::string& arguments = "") {
    return TestClient::code(request(name, arguments));
  }
  void become(int level, int vip = 0) {
    request("test.become",
            "\"level\":" + std::to_string(level) + ",\"vip\":" + std::to_string(vip));
    request("state.refresh");
  }
  int64_t has(AwardType type) { return amountOf(player, type, test.now); }
  void restart() {
    const int64_t lastId = client->lastId;
    client.reset();
    test.restart();
    client = std::make_unique<TestClient>(test);
    client->lastId = lastId;
  }
  static AwardList awardsOf(const Json& json) {
    AwardList awards;
    if (json.exists()) Fields::read(json, awards);
    return awards;
  }

  TestServer test;
  std::unique_ptr<TestClient> client = std::make_unique<TestClient>(test);
  Player player;
};

TEST_F(SideBattles, ClassicPaysWhatItDrewThreefold) {
  become(65);
  const auto& classics = player.get<ClassicBattles>();
  ASSERT_EQ(classics.offered.size(), classicsOffered);
  const int battle = classics.offered.front().battle;
  const std::string which = "\"battle\":" + std::to_string(battle);
  const Json fought = request("classic.fight", which);
  const AwardList supplies = awardsOf(fought["supplies"]);
  ASSERT_EQ(supplies.size(), 1u) << "a thorough player wins";
  EXPECT_EQ(has(AwardType::Diamond), 1000);
  EXPECT_EQ(code("classic.fight", which), codeOf(classicWon));
  restart();  // the supplies wait
  AwardList threefold = supplies;
  threefold[0].num *= 3;
  const Json claimed = request(
      "fight.claim", "\"times\":3,\"fight\":" + std::to_string(fought["fightId"].integer()));
  EXPECT_EQ(awardsOf(claimed["awards"]), threefold);
  EXPECT_EQ(has(AwardType::Diamond), 1000 - triplePrice);
}

TEST_F(SideBattles, ClassicAttemptsAreCountedByTheDay) {
  become(65);
  const auto& classics = player.get<ClassicBattles>();
  const auto fight = [&] {
    for (const auto& offered : classics.offered) {
      if (!offered.won) {
        return code("classic.fight", "\"battle\":" + std::to_string(offered.battle));
      }
    }
    return -1;
  };
  for (int i = 0; i < 3; ++i) EXPECT_EQ(fight(), 0);
  request("state.refresh");  // all are won: others come
  EXPECT_EQ(fight(), codeOf(noAttemptLeft));
  EXPECT_EQ(code("classic.buy_attempt"), codeOf(noAttemptForSale));
  become(65, 6);  // may buy one
  EXPECT_EQ(code("classic.buy_attempt"), 0);
  EXPECT_EQ(has(AwardType::Diamond), 1000 - classicTerms.price);
  EXPECT_EQ(code("classic.buy_attempt"), codeOf(noAttemptForSale));
  EXPECT_EQ(fight(), 0);
  EXPECT_EQ(fight(), codeOf(noAttemptLeft));
  test.now = startOfDay(dayOf(test.now) + 1) - 1;
  EXPECT_EQ(fight(), codeOf(noAttemptLeft));
  test.now += 1;
  EXPECT_EQ(fight(), 0);
}

TEST_F(SideBattles, ClassicsFollowTheCommandersBand) {
  become(69);
  const auto bands = [&] {
    std::vector<int> lowest;
    for (const auto& offered : player.get<ClassicBattles>().offered) {
      lowest.push_back(shippedTables().of<ClassicBattle>().at(offered.battle).lowest);
    }
    return lowest;
  };
  EXPECT_EQ(bands(), std::vector(3, 60));
  EXPECT_EQ(code("classic.refresh"), 0);
  EXPECT_EQ(has(AwardType::Diamond), 1000 - classicRefreshPrice);
  EXPECT_EQ(bands(), std::vector(3, 60));
  become(70);
  EXPECT_EQ(bands(), std::vector(3, 70));
}

TEST_F(SideBattles, ParatroopersLandThreeTimesADay) {
  become(85);
  const auto& invasion = player.get<Invasion>();
  int64_t diamonds = 1000, silver = 1'000'000;
  for (int wave = 0; wave < wavesPerDay; ++wave) {
    EXPECT_EQ(code("invasion.take_extra"), codeOf(wavesRemain));
    const InvasionWave& row = shippedTables().of<InvasionWave>().at(invasion.wave);
    EXPECT_EQ(row.lowest, 80);
    ASSERT_EQ(code("invasion.fight"), 0);
    EXPECT_EQ(has(AwardType::Diamond), diamonds += row.diamonds);
    EXPECT_EQ(has(AwardType::Silver), silver += row.silver);
    test.now += betweenWaves - 1;
    EXPECT_EQ(code("invasion.fight"), codeOf(noWave));
    restart();
    test.now += 1;
  }
  EXPECT_EQ(code("invasion.fight"), codeOf(noWave));
  EXPECT_EQ(code("invasion.take_extra"), 0);
  EXPECT_EQ(has(AwardType::Diamond), diamonds + wavesPerDay * extraPerWave);
  EXPECT_EQ(code("invasion.take_extra"), codeOf(extraTaken));
  test.now = startOfDay(dayOf(test.now) + 1);
  EXPECT_EQ(code("invasion.fight"), 0);
}

TEST_F(SideBattles, TroopsAreInspectedOnceADay) {
  become(29);
  EXPECT_EQ(code("inspection.inspect", "\"troop\":0"), codeOf(featureClosed));
  become(30);
  EXPECT_EQ(code("inspection.inspect", "\"troop\":4"), codeOf(notUnderstood));
  for (int troop = 0; troop < 4; ++troop) {
    const std::string which = "\"troop\":" + std::to_string(troop);
    EXPECT_EQ(code("inspection.inspect", which), 0);
    EXPECT_EQ(code("inspection.inspect", which), codeOf(inspected));
  }
  EXPECT_EQ(has(AwardType::Silver), 750'000);
  EXPECT_EQ(has(AwardType::Diamond), 1000 - 170);
  EXPECT_EQ(has(AwardType::BlueIron), 25);
  EXPECT_EQ(has(AwardType::PurpleIron), 5);
  EXPECT_EQ(has(AwardType::OrangeIron), 15);
  test.now += days(1);
  EXPECT_EQ(code("inspection.inspect", "\"troop\":3"), 0);
}

}  // namespace
