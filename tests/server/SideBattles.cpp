#include <gtest/gtest.h>

#include <algorithm>

#include "TestServer.h"
#include "rules/Unlocks.h"
#include "rules/battle/FightRecord.h"
#include "rules/battle/FightSupplies.h"
#include "rules/daily/Inspection.h"
#include "rules/garage/MilitaryRank.h"
#include "rules/garage/ModelPlayer.h"
#include "rules/garage/Odds.h"
#include "rules/garage/TankStrength.h"
#include "rules/modes/ClassicBattle.h"
#include "rules/modes/GoldBunker.h"
#include "rules/modes/Invasion.h"
#include "rules/modes/Trials.h"
#include "rules/modes/WarPicture.h"
#include "server/Request.h"

namespace {

// A strong player of a level and of the first military rank, with some diamonds and silver.
const Feature help{
    {"test.road_wins",
     [](Request& request) -> Outcome {
       request.player().edit<SoulRoad>().wins = request.arg<int>("wins");
       return done;
     }},
    {"test.become", [](Request& request) -> Outcome {
       const int level = request.arg<int>("level");
       Player& player = request.player();
       becomeModel(request.tables(), player, level, Care::Thorough);
       player.edit<Career>() = {};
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
  request("state.refresh");
  EXPECT_EQ(fight(), 0);
}

// A player who can't win those that are left isn't stuck with them.
TEST_F(SideBattles, ClassicsChangeWithTheDay) {
  become(65);
  const auto offered = [&] {
    std::vector<int> battles;
    for (const auto& each : player.get<ClassicBattles>().offered) battles.push_back(each.battle);
    return battles;
  };
  const auto before = offered();
  request("classic.fight", "\"battle\":" + std::to_string(before.front()));
  test.now = startOfDay(dayOf(test.now) + 1) - 1;
  request("state.refresh");
  EXPECT_EQ(offered(), before);
  test.now += 1;
  request("state.refresh");
  for (const int battle : offered()) EXPECT_EQ(std::ranges::count(before, battle), 0);
  const auto next = offered();
  request("state.refresh");
  EXPECT_EQ(offered(), next);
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
  const auto before = player.get<ClassicBattles>().offered;
  EXPECT_EQ(code("classic.refresh"), 0);
  for (const auto& offered : player.get<ClassicBattles>().offered) {
    for (const auto& old : before) EXPECT_NE(offered.battle, old.battle) << "paid for nothing new";
  }
  EXPECT_EQ(has(AwardType::Diamond), 1000 - classicRefreshPrice);
  EXPECT_EQ(bands(), std::vector(3, 60));
  const std::string today = "\"day\":" + std::to_string(player.get<ClassicBattles>().day);
  test.now += days(1);
  EXPECT_EQ(code("classic.refresh", today), 0) << "just after midnight";
  EXPECT_EQ(has(AwardType::Diamond), 1000 - classicRefreshPrice);
  become(70);
  EXPECT_EQ(bands(), std::vector(3, 70));
}

TEST_F(SideBattles, OtherClassicsArentSoldToThoseWhoCantFightToday) {
  become(69);
  for (int fight = 0; fight < classicTerms.free; ++fight) {
    const auto& offered = player.get<ClassicBattles>().offered;
    const auto next = std::ranges::find(offered, false, &ClassicBattles::Offered::won);
    ASSERT_EQ(code("classic.fight", "\"battle\":" + std::to_string(next->battle)), 0);
  }
  const int64_t before = has(AwardType::Diamond);
  EXPECT_EQ(code("classic.refresh"), codeOf(noAttemptLeft));
  EXPECT_EQ(has(AwardType::Diamond), before);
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

// Whole runs: what each floor, each first win and each chest pays, to the last coin.
TEST_F(SideBattles, BunkerPaysFloorByFloorUntilADefeat) {
  become(49);
  EXPECT_EQ(code("gold_bunker.enter"), codeOf(featureClosed));
  become(50);
  EXPECT_EQ(code("gold_bunker.fight"), codeOf(noBunkerRun));
  EXPECT_EQ(code("gold_bunker.take_daily"), codeOf(noFloorCleared));
  const auto& bunker = player.get<GoldBunker>();
  // Returns how many floors were fought.
  const auto run = [&] {
    const int deepest = bunker.deepest, paidFrom = firstPaidFloor(bunker);
    const int begins = firstFoughtFloor(shippedTables(), player);
    AwardList paid = awardsOf(request("gold_bunker.enter")["awards"]), due;
    EXPECT_EQ(bunker.next, begins);
    EXPECT_EQ(code("gold_bunker.enter"), codeOf(bunkerRunGoesOn));
    while (!bunker.lost) {
      const int floor = bunker.next;
      const Json answer = request("gold_bunker.fight");
      FightRecord record;
      Fields::read(answer["fight"], record);
      EXPECT_EQ(record.place, std::to_string(floor)) << "each floor is a battle that is shown";
      EXPECT_EQ(bunker.next, bunker.lost ? floor : floor + 1);
      add(paid, awardsOf(answer["awards"]));
      restart();
    }
    for (int floor = paidFrom; floor < bunker.next; ++floor) {
      add(due, bunkerFloors(shippedTables()).at(floor).award);
      if (floor > deepest) add(due, bunkerFloors(shippedTables()).at(floor).firstAward);
      if (floor % 10 == 0) add(due, shippedTables().of<BunkerChest>().at(floor).award);
    }
    const auto byKind = [](auto& a, auto& b) {
      return std::pair(a.type, a.id) < std::pair(b.type, b.id);
    };
    std::sort(paid.begin(), paid.end(), byKind);
    std::sort(due.begin(), due.end(), byKind);
    EXPECT_EQ(paid, due);
    return bunker.next - begins + 1;
  };
  EXPECT_LT(run(), 40) << "weak guards give way";
  ASSERT_GT(bunker.deepest, 50);

  EXPECT_EQ(code("gold_bunker.fight"), codeOf(noBunkerRun));
  EXPECT_EQ(code("gold_bunker.continue"), codeOf(vipTooLowToContinue));
  EXPECT_EQ(code("gold_bunker.enter"), codeOf(noAttemptLeft));
  EXPECT_EQ(awardsOf(request("gold_bunker.take_daily")["awards"]),
            bunkerFloors(shippedTables()).at(bunker.deepest).dailyAward);
  EXPECT_EQ(code("gold_bunker.take_daily"), codeOf(bunkerDailyTaken));
  become(50, 10);
  EXPECT_EQ(code("gold_bunker.continue"), 0);
  EXPECT_EQ(has(AwardType::Diamond), 1000 - continuePrice);
  EXPECT_EQ(code("gold_bunker.fight"), 0);
  while (!bunker.lost) request("gold_bunker.fight");
  test.now += days(1);
  EXPECT_LT(run(), 20) << "the next day's begins near the deepest floor";
}

TEST_F(SideBattles, SoulRoadIsTakenStageByStage) {
  become(60);
  const auto& road = player.get<SoulRoad>();
  const auto challenge = [&](int stage) {
    return request("soul_road.challenge", "\"stage\":" + std::to_string(stage));
  };
  const SideStage& first = soulRoadStages(shippedTables()).at(1);
  EXPECT_EQ(TestClient::code(challenge(2)), codeOf(stageClosed));
  AwardList both = first.award;
  add(both, first.firstAward);
  EXPECT_EQ(awardsOf(challenge(1)["awards"]), both);
  EXPECT_EQ(awardsOf(challenge(1)["awards"]), first.award);
  request("test.road_wins", "\"wins\":99");
  const AwardList hundredth = awardsOf(challenge(1)["awards"]);
  ASSERT_EQ(hundredth.size(), 2u);
  EXPECT_EQ(hundredth[1].type, AwardType::WarSoul);
  for (int i = 3; i < soulRoadTerms.free; ++i) EXPECT_EQ(TestClient::code(challenge(1)), 0);
  EXPECT_EQ(TestClient::code(challenge(1)), codeOf(noAttemptLeft));
  EXPECT_EQ(road.cleared, 1);
  // 30 of the stage, and 1 % by the first military rank.
  EXPECT_EQ(awardsOf(request("soul_road.take_daily")["awards"]),
            (AwardList{{31, AwardType::SoulFragment, 0}}));
  EXPECT_EQ(code("soul_road.take_daily"), codeOf(trialsDailyTaken));
  test.now = startOfDay(dayOf(test.now) + 1);
  EXPECT_EQ(TestClient::code(challenge(2)), 0);
  EXPECT_EQ(code("soul_road.take_daily"), 0);
}

TEST_F(SideBattles, LoneHeroFightsAlone) {
  become(65);
  const auto challenge = [&](TankId tank) {
    return request("single_hero.challenge",
                   "\"stage\":1,\"tank\":" + std::to_string(static_cast<int>(tank)));
  };
  EXPECT_NE(TestClient::code(challenge(TankId{999})), 0);
  const TankId hero = heroOf(shippedTables(), player);
  FightRecord record;
  Fields::read(challenge(hero)["fight"], record);
  for (const Formation* side : {&record.attacker.formation, &record.defender.formation}) {
    EXPECT_EQ(std::count_if(side->begin(), side->end(), [](auto& each) { return !!each; }), 1);
  }
  EXPECT_EQ(record.attacker.formation[1]->tank, hero);
  EXPECT_EQ(player.get<LoneHero>().cleared, 1);
}

TEST_F(SideBattles, TheLoneHeroOfferedIsTheOneWhoWinsMost) {
  become(65);
  const Tables& tables = shippedTables();
  const auto enemies = [&](const SideStage& stage) {
    return formationOf(tables.of<Monster>("single_hero_monster"), stage.enemies);
  };
  const auto power = [&](TankId tank) { return fightPower(attributesOf(tables, player, tank)); };
  bool isStrongest = true;
  for (const SideStage& stage : loneHeroStages(tables)) {
    player.edit<LoneHero>().cleared = stage.id - 1;
    const TankId hero = heroOf(tables, player);
    const auto odds = [&](TankId tank) {
      return oddsOf(tables, formationOf(tables, player, heroAlone(tank)), enemies(stage));
    };
    for (const auto& [tank, state] : player.get<Garage>().tanks) {
      EXPECT_LE(odds(tank), odds(hero)) << stage.id;
      isStrongest = isStrongest && power(tank) <= power(hero);
    }
  }
  EXPECT_FALSE(isStrongest);  // on each stage, or power alone would do
}

TEST_F(SideBattles, WarPicturesKeepWhatIsHeld) {
  become(50);
  const auto& picture = player.get<WarPicture>();
  const auto refresh = [&](const char* held, int price = 0) {
    code("war_picture.hold", std::string("\"held\":[") + held + "]");
    restart();  // also keeps what is held
    return code("war_picture.refresh", "\"price\":" + std::to_string(price));
  };
  EXPECT_EQ(code("war_picture.open", "\"picture\":2"), codeOf(pictureClosed));
  EXPECT_EQ(refresh("false,false,false,false,false,false"), codeOf(noPicture));
  ASSERT_EQ(code("war_picture.open", "\"picture\":1"), 0);
  for (int i = 0; i < freeRefreshes; ++i) {
    const PictureTroops before = picture.troops;
    EXPECT_EQ(refresh("true,false,true,false,false,true"), 0);
    for (const size_t slot : {0, 2, 5}) EXPECT_EQ(picture.troops[slot], before[slot]);
  }
  EXPECT_EQ(has(AwardType::Diamond), 1000);
  EXPECT_EQ(refresh("true,true,true,true,true,true"), codeOf(allHeld));
  EXPECT_EQ(refresh("true,false,false,false,false,false"), codeOf(refreshPriceChanged));
  EXPECT_EQ(refresh("true,false,false,false,false,false", refreshPrice + lockPrice), 0);
  EXPECT_EQ(has(AwardType::Diamond), 1000 - refreshPrice - lockPrice);

  const AwardList all = awardOf(shippedTables(), picture.troops);
  const Json won = request("war_picture.fight");
  EXPECT_EQ(awardsOf(won["awards"]).size(), all.size());
  EXPECT_EQ(picture.completed, 1);
  EXPECT_EQ(code("war_picture.open", "\"picture\":2"), codeOf(noAttemptLeft));

  test.now = startOfDay(dayOf(test.now) + 1);
  EXPECT_EQ(refreshesLeft(player, test.now), freeRefreshes);
  EXPECT_EQ(locksLeft(player, test.now), freeLocks);
  EXPECT_EQ(code("war_picture.open", "\"picture\":2"), 0);
  EXPECT_EQ(refresh("true,false,false,false,false,false"), 0);
  restart();
  EXPECT_FALSE(request("war_picture.give_up")["awards"].exists());
  EXPECT_EQ(refreshesLeft(player, test.now), freeRefreshes - 1);
  EXPECT_EQ(code("war_picture.open", "\"picture\":2"), codeOf(noAttemptLeft));
}

}  // namespace
