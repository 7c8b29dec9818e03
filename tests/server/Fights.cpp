#include "server/battle/Fights.h"

#include <gmock/gmock.h>

#include <fstream>

#include "TestServer.h"
#include "rules/ColorMarkup.h"
#include "rules/battle/FightReport.h"
#include "rules/battle/FightSupplies.h"

namespace {

const AwardList won{{40, AwardType::TechBook, 0}, {2, AwardType::BlueIron, 0}};

const Feature help{{"test.win",
                    [](Request& request) -> Outcome {
                      const FightSide side = sideOf(request, request.playerId());
                      FightRecord record{.attacker = side, .defender = side};
                      FightId fight{};
                      fightOut(request, record, &fight);
                      offerSupplies(request, fight, won);
                      return done;
                    }},
                   {"test.lose_drill",
                    [](Request& request) -> Outcome {
                      FightRecord record{.type = BattleType::Drill,
                                         .attacker = {.player = request.playerId()},
                                         .defender = sideOf(request, request.playerId())};
                      fightOut(request, record);
                      return done;
                    }},
                   {"test.purse", [](Request& request) -> Outcome {
                      const Player& player = request.player();
                      request.answer("books", amountOf(player, AwardType::TechBook, request.now()));
                      request.answer("iron", amountOf(player, AwardType::BlueIron, request.now()));
                      request.answer("diamonds",
                                     amountOf(player, AwardType::Diamond, request.now()));
                      return done;
                    }}};

TEST(Fights, KeepTheServersWordOnTheWinner) {
  TestServer test;
  TestClient client(test);
  client.play();
  const Json answer = client.request("test.win");
  FightRecord fought, kept;
  Fields::read(answer["fight"], fought);
  Fields::read(client.request("fight.watch", "\"fight\":" + answer["fightId"].dump())["fight"],
               kept);
  ASSERT_TRUE(fought.winner);
  EXPECT_EQ(fought.winner, replay(shippedTables(), fought).winner);
  EXPECT_EQ(fought.edition, shippedTables().edition());
  EXPECT_EQ(kept.winner, fought.winner);
  EXPECT_EQ(kept.edition, fought.edition);
}

TEST(Fights, ThatNobodySharesDontFillTheDisk) {
  TestServer test;
  TestClient client(test);
  client.play();
  const auto lose = [&] {
    return "\"fight\":" + client.request("test.lose_drill")["fightId"].dump();
  };
  const std::string shared = lose(), first = lose();
  ASSERT_EQ(TestClient::code(client.request("fight.share", shared)), 0);
  for (int i = 0; i < 50; ++i) lose();
  const std::string last = lose();
  EXPECT_EQ(TestClient::code(client.request("fight.watch", shared)), 0);
  EXPECT_EQ(TestClient::code(client.request("fight.watch", first)), codeOf(fightForgotten));
  EXPECT_EQ(TestClient::code(client.request("fight.watch", last)), 0);
  EXPECT_LT(test.server->storage().find("SELECT count(*) FROM fight", {}), 30);
}

// Also those whose names only an event, a ranking or a shop knows.
TEST(Tables, AreAllReadAtTheStart) {
  EXPECT_NO_THROW(Tables(shippedFolders()).loadAll());
  for (const char* table : {"mid_autumn.json", "pub.json", "pub_rank.json", "recruit_one.json"}) {
    const TestFolder changes;
    std::ofstream(changes / table) << R"({"1": {"award": 5}})";
    auto folders = shippedFolders();
    folders.insert(folders.begin(), changes / "");
    EXPECT_THROW(Tables(folders).loadAll(), DataError) << table;
  }
}

// Newer tables change the edition, wherever they lie.
TEST(Fights, AreOnlyTheSameWithTheSameTables) {
  const TestFolder changes;
  const auto market = std::filesystem::path(shippedFolders()[0]) / "market.json";
  std::filesystem::copy_file(market, changes / "market.json");
  auto folders = shippedFolders();
  folders.insert(folders.begin(), changes / "");
  for (const char* table : {"announcement.json", "district.json"}) {  // lock no client out
    std::ofstream(changes / table) << "{}";
  }
  EXPECT_EQ(Tables(folders).edition(), shippedTables().edition());
  std::ofstream(changes / "market.json", std::ios::app) << '\n';
  EXPECT_NE(Tables(folders).edition(), shippedTables().edition());

  TestServer test;
  TestClient client(test);
  const auto open = [&](int64_t edition) {
    return TestClient::code(client.sendText(R"({"id":0,"do":"session.open","key":")" +
                                            std::string(32, 'k') +
                                            "\",\"edition\":" + std::to_string(edition) + '}'));
  };
  EXPECT_EQ(open(shippedTables().edition()), 0);
  EXPECT_EQ(open(Tables(folders).edition()), codeOf(otherEdition));
}

struct Supplies : testing::Test {
  Supplies() {
    client->play();
    before = purse();
  }

  int64_t win() { return client->request("test.win")["fightId"].integer(); }
  int claim(int64_t fight, int times) {
    return TestClient::code(client->request(
        "fight.claim",
        "\"fight\":" + std::to_string(fight) + ",\"times\":" + std::to_string(times)));
  }
  std::vector<int64_t> purse() {
    const Json answer = client->request("test.purse");
    return {answer["books"].integer(), answer["iron"].integer(), answer["diamonds"].integer()};
  }
  // What changed since the last call.
  std::vector<int64_t> gained() {
    const auto now = purse();
    std::vector<int64_t> change;
    for (size_t i = 0; i < now.size(); ++i) change.push_back(now[i] - before[i]);
    before = now;
    return change;
  }

  TestServer test;
  std::optional<TestClient> client{std::in_place, test};
  std::vector<int64_t> before;
};

using testing::ElementsAre;

TEST_F(Supplies, ArePaidOnceOrTripledForDiamondsTwiceADay) {
  client->request("test.gift", R"("num":100,"type":1)");
  gained();
  const int64_t first = win();
  EXPECT_THAT(gained(), ElementsAre(0, 0, 0));
  EXPECT_EQ(claim(first, 2), codeOf(notUnderstood));
  EXPECT_EQ(claim(first, 3), 0);
  EXPECT_THAT(gained(), ElementsAre(120, 6, -triplePrice));
  EXPECT_EQ(claim(first, 1), codeOf(suppliesClaimed));

  EXPECT_EQ(claim(win(), 3), 0);
  EXPECT_THAT(gained(), ElementsAre(120, 6, -triplePrice));
  const int64_t third = win();
  EXPECT_EQ(claim(third, 3), codeOf(noTriplesLeft));
  EXPECT_EQ(claim(third, 1), 0);
  EXPECT_THAT(gained(), ElementsAre(40, 2, 0));

  test.now += days(1);
  EXPECT_EQ(claim(win(), 3), 0);
  EXPECT_THAT(gained(), ElementsAre(120, 6, -triplePrice));
}

TEST_F(Supplies, WaitThroughARestartAndAreNeverLost) {
  const int64_t fight = win();
  const int64_t last = client->lastId;
  client.reset();
  test.restart();
  client.emplace(test).lastId = last;
  EXPECT_EQ(claim(fight, 1), 0);
  EXPECT_THAT(gained(), ElementsAre(40, 2, 0));

  const int64_t left = win();
  win();  // a new fight sends the supplies left unclaimed by mail
  EXPECT_EQ(claim(left, 1), codeOf(suppliesClaimed));
  client->request("mail.collect_all");
  EXPECT_THAT(gained(), ElementsAre(40, 2, 0));
  test.now += hours(1);
  client->request("mail.collect_all");
  EXPECT_THAT(gained(), ElementsAre(40, 2, 0));
  test.now += hours(1);
  client->request("mail.collect_all");
  EXPECT_THAT(gained(), ElementsAre(0, 0, 0));
}

TEST_F(Supplies, AwaitAReturningPlayerInTheMail) {
  const int64_t fight = win();
  client->request("district.enter", R"("district":1)");
  EXPECT_EQ(claim(fight, 1), codeOf(suppliesClaimed));
  client->request("mail.collect_all");
  EXPECT_THAT(gained(), ElementsAre(40, 2, 0));
}

TEST_F(Supplies, AndTheFightAreToldByItsAttackerAlone) {
  const int64_t fight = client->request("test.win")["fightId"].integer();
  const std::string which = "\"fight\":" + std::to_string(fight);
  EXPECT_EQ(TestClient::code(client->request("fight.share", which)), 0);
  EXPECT_EQ(TestClient::code(client->request("fight.share", "\"fight\":999")),
            codeOf(fightForgotten));
  TestClient other(test, std::string(32, 'o'));
  other.request("account.create_guest", R"("token":")" + std::string(32, 'u') + '"');
  other.request("district.enter", R"("district":2)");
  other.request("role.create", R"("head":1,"name":"指挥官")");  // a namesake
  EXPECT_EQ(TestClient::code(other.request("fight.share", which)), codeOf(notForSharing));
}

TEST(FightReports, NameWhatTheirTextsExpect) {
  const auto told = [](BattleType type, bool won,
                       const std::string& place = "东区") -> std::string {
    const auto report = reportOf(shippedTables(),
                                 {.type = type,
                                  .place = place,
                                  .gain = "5000",
                                  .attacker = {.name = "甲"},
                                  .defender = {.name = "乙"}},
                                 won);
    if (!report) return "";
    std::string text;
    for (const auto& part : parseColorMarkup(report->markup, report->parameters)) text += part.text;
    return text;
  };
  EXPECT_EQ(told(BattleType::MinePlunder, true), "甲在东区矿区抢劫了乙的5000银币,实力大增");
  EXPECT_EQ(told(BattleType::MinePlunder, false), "甲抢夺乙的东区矿区落败，求破解之法");
  EXPECT_EQ(told(BattleType::LegionBattle, true), "甲挑战乙成功升职至5000，后面的兄弟们加油！");
  EXPECT_EQ(told(BattleType::Drill, false), "甲与乙进行了演习,甲惜败，友谊第一比赛第二。");
  EXPECT_EQ(told(BattleType::SoulRoad, true), "恭喜甲以惊人的实力，达到军魂之路第东区关！");
  for (const char* battle : {"柏林会战", "柏林战役", "柏林"})
    EXPECT_EQ(told(BattleType::ClassicBattle, true, battle), "甲攻破了柏林战役威名远扬");
  for (const bool won : {true, false})
    EXPECT_EQ(told(BattleType::WorldBoss, won), "甲对世界BOSS造成了大量伤害");
  EXPECT_EQ(told(BattleType::LoneHero, true), "");
}

}  // namespace
