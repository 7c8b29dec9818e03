#include <gtest/gtest.h>

#include "TestServer.h"
#include "rules/Holdings.h"
#include "rules/Mail.h"
#include "rules/Ranking.h"
#include "rules/Unlocks.h"
#include "rules/contest/CrossServer.h"
#include "rules/contest/Olympics.h"
#include "rules/contest/PowerContest.h"
#include "rules/garage/ModelPlayer.h"
#include "rules/garage/Odds.h"
#include "rules/modes/GroupBattle.h"
#include "server/Request.h"

namespace {

const Feature help{
    {"test.contest",
     [](Request& request) -> Outcome {
       auto& commander = request.player().edit<Commander>();
       commander.level = request.arg<int>("level");
       commander.resources[AwardType::Silver] = 1'000'000;
       request.player().edit<Depot>().items[ItemId{crossPoints(1).id}] = 100'000;
       auto& garage = request.player().edit<Garage>();
       garage.tanks[TankId{47}] = {.level = 300};
       garage.formation = {TankId{47}};
       return done;
     }},
    {"test.weaken",
     [](Request& request) -> Outcome {
       request.player().edit<Garage>().tanks[TankId{1}] = {.level = 1};
       request.player().edit<Garage>().formation = {TankId{1}};
       return done;
     }},
    {"test.model",
     [](Request& request) -> Outcome {
       becomeModel(request.tables(), request.player(), request.arg<int>("level"), Care::Steady);
       return done;
     }},
    {"test.contest_state", [](Request& request) -> Outcome {
       const Player& player = request.player();
       request.answer("cross", player.get<CrossServer>());
       request.answer("olympics", player.get<EachRun<Olympics>>());
       request.answer("groups", player.get<GroupBattles>());
       request.answer("mails", player.get<Mailbox>());
       request.answer("silver", amountOf(player, AwardType::Silver, request.now()));
       request.answer("cards", amountOf(player, AwardType::TankExpCard, request.now()));
       return done;
     }}};

struct Commander1 : TestClient {
  Commander1(TestServer& test, int number, int level, int district = 1)
      : TestClient(test, key(number), "device " + std::to_string(number)) {
    play("选手" + std::to_string(number), district);
    request("test.contest", "\"level\":" + std::to_string(level));
  }
  static std::string key(int number) { return std::to_string(100 + number) + std::string(32, 'k'); }
  template <class T>
  T state(const char* name) {
    T value{};
    Fields::read(request("test.contest_state")[name], value);
    return value;
  }
};

TEST(GroupBattles, TheNextOneGoesOnWhereTheLastOneFell) {
  const Tables& tables = shippedTables();
  const auto& stage = *groupStagesOf(tables, 1).front();
  FightSide weak{"甲", 30, 1,
                 formationOf(tables.of<Monster>("group_battles_monster"), stage.enemies)};
  for (auto& fighter : weak.formation) fighter->attributes[AttributeType::Hp] /= 2;
  Random random(7);
  const GroupRun run =
      fightAsGroup(tables, tables.of<GroupScene>().at(1), {weak, weak, weak}, random);
  ASSERT_GE(run.fights.size(), 2u);
  int64_t lost = 0;
  for (size_t slot = 0; slot < formationSlots; ++slot) {
    const auto& before = run.fights[0].record.defender.formation[slot];
    const auto& after = run.fights[1].record.defender.formation[slot];
    if (run.fights[0].won || !before) continue;
    lost += after ? after->lostHp : before->attributes[AttributeType::Hp];
  }
  EXPECT_TRUE(run.fights[0].won || lost > 0);
}

TEST(GroupBattles, AreFoughtByTeamsAndFilledUpAfterSeconds) {
  TestServer test;
  Commander1 first(test, 1, 60), second(test, 2, 60);
  first.request("group.join", R"("scene":1)");
  EXPECT_EQ(TestClient::code(first.request("group.start")), codeOf(groupTooSmall));
  GroupTeam team;
  Fields::read(second.request("group.join", R"("scene":1)")["team"], team);
  EXPECT_EQ(team.members.size(), 2u);
  EXPECT_EQ(TestClient::code(second.request("group.start")), codeOf(groupGone));  // it doesn't lead
  test.now += groupWait;
  Fields::read(first.request("group.wait")["team"], team);
  EXPECT_EQ(team.members.size(), groupSize);

  const auto cards = [&] { return first.state<int64_t>("cards"); };
  const int64_t before = cards();
  GroupResult result;
  Fields::read(first.request("group.start")["result"], result);
  EXPECT_GE(result.passed, 2);
  EXPECT_EQ(cards(), before + 15);
  EXPECT_EQ(first.state<GroupBattles>("groups").attacks.at(1).count, 1);
  EXPECT_EQ(second.state<GroupBattles>("groups").attempts.left(groupTerms, test.now),
            groupTerms.free - 1);
  ASSERT_FALSE(second.pushes.empty());
  const int64_t theirs = second.state<int64_t>("cards");
  GroupResult taken;
  Fields::read(second.request("group.wait")["result"], taken);
  EXPECT_EQ(taken.passed, result.passed);
  EXPECT_EQ(second.state<int64_t>("cards"), theirs + 15);
  EXPECT_EQ(TestClient::code(second.request("group.wait")), codeOf(groupGone));
  for (int more = 1; more < groupAttacksOfScene; ++more) {
    first.request("group.join", R"("scene":1)");
    test.now += groupWait;
    first.request("group.wait");
    EXPECT_EQ(TestClient::code(first.request("group.start")), 0);
  }
  EXPECT_EQ(TestClient::code(first.request("group.join", R"("scene":1)")), codeOf(sceneFoughtOut));
  EXPECT_EQ(cards(), before + 15);  // each award once a day
}

TEST(GroupBattles, ShowTheResultToWhoLeavesJustAfterTheStart) {
  TestServer test;
  Commander1 leader(test, 1, 60), second(test, 2, 60);
  leader.request("group.join", R"("scene":1)");
  second.request("group.join", R"("scene":1)");
  EXPECT_EQ(TestClient::code(leader.request("group.start")), 0);
  const Json answer = second.request("group.leave");
  EXPECT_EQ(answer["result"]["scene"].integer(), 1);
  EXPECT_TRUE(answer["awards"].exists());
  EXPECT_FALSE(second.request("group.leave")["result"].exists());
}

TEST(GroupBattles, GiveTheSeatsOfComputersToPlayers) {
  TestServer test;
  Commander1 first(test, 1, 60), second(test, 2, 60), third(test, 3, 60), fourth(test, 4, 60);
  GroupTeam team;
  first.request("group.join", R"("scene":1)");
  for (size_t i = 1; i < groupSize; ++i) {
    test.now += groupWait;
    Fields::read(first.request("group.wait")["team"], team);
  }
  ASSERT_EQ(team.members.size(), groupSize);
  second.request("group.join", R"("scene":1)");
  Fields::read(third.request("group.join", R"("scene":1)")["team"], team);
  ASSERT_EQ(team.members.size(), groupSize);
  EXPECT_EQ(team.members[0].name, "选手1");
  EXPECT_EQ(team.members[1].name, "选手2");
  Fields::read(fourth.request("group.join", R"("scene":1)")["team"], team);
  EXPECT_EQ(team.members.size(), 1u);
}

TEST(GroupBattles, MailTheirAwardsToMembersWhoDontTakeThem) {
  TestServer test;
  Commander1 leader(test, 1, 60);
  leader.request("group.join", R"("scene":1)");
  Commander1(test, 2, 60).request("group.join", R"("scene":1)");
  EXPECT_EQ(TestClient::code(leader.request("group.start")), 0);
  test.now += resultWait;

  TestClient back(test, Commander1::key(3));
  back.request("account.resume", R"("token":")" + std::string(32, 't') + "选手2\"");
  back.request("district.enter", R"("district":1)");
  const auto letter = [&](int body) {
    const auto& mails = back.player.get<Mailbox>().mails;
    const auto found =
        std::ranges::find_if(mails, [&](const auto& mail) { return mail.second.body == body; });
    return found == mails.end() ? std::nullopt : std::optional(found->second);
  };
  ASSERT_TRUE(letter(6338));
  EXPECT_FALSE(letter(6338)->awards.empty());
  EXPECT_EQ(back.player.get<GroupBattles>().attempts.left(groupTerms, test.now),
            groupTerms.free - 1);

  // The second time it says that today's awards are taken.
  leader.request("group.join", R"("scene":1)");
  back.request("group.join", R"("scene":1)");
  EXPECT_EQ(TestClient::code(leader.request("group.start")), 0);
  test.now += resultWait;
  back.request("state.refresh");
  ASSERT_TRUE(letter(6343));
  EXPECT_TRUE(letter(6343)->awards.empty());
}

TEST(GroupBattles, HaveAnotherLeaderOnceTheirsLetsAFullTeamWait) {
  TestServer test;
  Commander1 leader(test, 1, 60), second(test, 2, 60);
  leader.request("group.join", R"("scene":1)");
  second.request("group.join", R"("scene":1)");
  GroupTeam team;
  const auto waitFor = [&](Time time) {
    for (; time > 0; --time) {
      ++test.now;
      leader.request("group.wait");
      Fields::read(second.request("group.wait")["team"], team);
    }
    return team.members.front().player;
  };
  const PlayerId first = waitFor(groupWait);
  ASSERT_EQ(team.members.size(), groupSize);
  EXPECT_EQ(waitFor(leaderWait - 1), first);
  EXPECT_NE(waitFor(1), first);
  waitFor(groupWait);
  EXPECT_EQ(TestClient::code(leader.request("group.start")), codeOf(groupGone));
  EXPECT_EQ(TestClient::code(second.request("group.start")), 0);
}

TEST(GroupBattles, GoOnWithoutWhomeverIsNoLongerHeard) {
  TestServer test;
  Commander1 leader(test, 1, 60), second(test, 2, 60), third(test, 3, 60);
  for (auto* member : {&leader, &second, &third}) member->request("group.join", R"("scene":1)");
  test.now += groupSilence - 1;
  second.request("group.wait");
  third.request("group.wait");
  EXPECT_EQ(TestClient::code(second.request("group.start")), codeOf(groupGone));
  test.now += 1;
  GroupTeam team;
  Fields::read(third.request("group.wait")["team"], team);
  EXPECT_EQ(team.members.size(), 2u);
  EXPECT_EQ(TestClient::code(leader.request("group.wait")), codeOf(groupGone));
  EXPECT_EQ(TestClient::code(second.request("group.start")), 0);
}

TEST(CrossServerPlay, GivesAPacksWelfareToEachOfTheDistrictOnce) {
  TestServer test;
  Commander1 giver(test, 1, 50), neighbour(test, 2, 40), young(test, 3, 39);
  giver.request("offer.buy", R"("shop":"cross_shop","offer":35,"count":1)");
  EXPECT_EQ(TestClient::code(giver.request("item.use", R"("item":35,"count":1)")), 0);
  const auto before = neighbour.state<int64_t>("silver");
  EXPECT_EQ(neighbour.state<CrossServer>("cross").welfareWaiting, 1);
  EXPECT_EQ(TestClient::code(neighbour.request("cross.claim_welfare")), 0);
  EXPECT_EQ(neighbour.state<int64_t>("silver"), before + 2000 * 40);
  EXPECT_EQ(TestClient::code(neighbour.request("cross.claim_welfare")), codeOf(noWelfare));
  EXPECT_EQ(TestClient::code(young.request("cross.claim_welfare")), codeOf(featureClosed));
}

TEST(CrossServerPlay, LosesNoneOfManyGifts) {
  TestServer test;
  Commander1 giver(test, 1, 50), neighbour(test, 2, 40);
  giver.request("offer.buy", R"("shop":"cross_shop","offer":35,"count":300)");
  const auto give = [&](int packs) {
    for (int pack = 0; pack < packs; ++pack) giver.request("item.use", R"("item":35,"count":1)");
  };
  const auto before = neighbour.state<int64_t>("silver");
  give(3);
  neighbour.request("cross.claim_welfare");
  EXPECT_EQ(neighbour.state<int64_t>("silver"), before + 3 * 2000 * 40);
  give(120);
  test.now += days(1);
  give(120);
  EXPECT_EQ(neighbour.state<CrossServer>("cross").welfareWaiting, 240);
  neighbour.request("cross.claim_welfare");
  EXPECT_EQ(neighbour.state<int64_t>("silver"), before + 243 * 2000 * 40);
  EXPECT_EQ(TestClient::code(neighbour.request("cross.claim_welfare")), codeOf(noWelfare));
}

// Nobody has fought on that day, and the player returns three days later.
TEST(CrossServerPlay, PaysABetOnceByItsOutcome) {
  TestServer test;
  test.now = startOfDay(20'000) + hours(21) - 1;
  {
    Commander1 player(test, 1, 60);
    player.request("cross.open");
    std::vector<RankRow> rows;
    Fields::read(player.request("ranking.list", R"("name":"cross_server")")["rows"], rows);
    const std::string bet = "\"contender\":" + std::to_string(rows.at(0).contender);
    EXPECT_EQ(TestClient::code(player.request("cross.bet", bet)), 0);
    EXPECT_EQ(TestClient::code(player.request("cross.bet", bet)), codeOf(betPlaced));
  }
  test.now += days(3);
  test.restart();
  TestClient later(test, Commander1::key(1));
  later.lastId = 100;
  for (int look = 0; look < 2; ++look) later.request("cross.open");
  Mailbox box;
  Fields::read(later.request("test.contest_state")["mails"], box);
  std::vector<int64_t> bets;
  for (const auto& [id, mail] : box.mails) {
    if (mail.body != 6047) continue;
    bets.push_back(mail.awards.at(0).num);
    EXPECT_EQ(mail.parameters.at(1), "（最终第1名，奖励翻倍）");
  }
  EXPECT_EQ(bets, std::vector<int64_t>{6000});
}

TEST(CrossBets, PayMoreForBetterPlacesAndTwiceForARise) {
  const auto paid = [](int64_t before, int64_t after) {
    return crossBetAward(shippedTables(), {1, "甲", before}, after).at(0).num;
  };
  EXPECT_EQ(paid(10, 0), 500);
  EXPECT_EQ(paid(10, 50), 550);
  EXPECT_EQ(paid(10, 10), 550 + 40 * 50);
  EXPECT_EQ(paid(10, 9), 2 * (550 + 41 * 50));
  EXPECT_EQ(paid(1, 1), 6000);
}

TEST(OlympicGames, HaveAWeekOfDuels) {
  TestServer test;
  test.now = startOfDay(4 + 28 * 700) + hours(12);  // a Monday on which they begin
  Commander1 player(test, 1, 50);
  ASSERT_EQ(TestClient::code(player.request("olympics.open")), 0);
  EXPECT_EQ(player.state<Olympics>("olympics").offered.size(), 3u);
  for (int fight = 0; fight < olympicTerms.free; ++fight) {
    EXPECT_EQ(TestClient::code(player.request("olympics.compete", R"("opponent":0)")), 0);
  }
  EXPECT_EQ(TestClient::code(player.request("olympics.compete", R"("opponent":0)")),
            codeOf(noAttemptLeft));
  const auto own = [&] { return player.request("ranking.list", R"("name":"olympics")")["own"]; };
  const int64_t score = own()["score"].integer();
  EXPECT_GT(score, 0);
  test.now += days(7);
  EXPECT_EQ(TestClient::code(player.request("olympics.open")), codeOf(eventOver));
  EXPECT_EQ(own()["score"].integer(), score);
  EXPECT_GT(own()["place"].integer(), 0);
  EXPECT_EQ(TestClient::code(
                player.request("offer.buy", R"("shop":"olympic_shop","offer":13,"count":1)")),
            0);
}

TEST(Contests, OfferDuelsThatAreAsHardAsTheirPointsSay) {
  TestServer test;
  Commander1 player(test, 1, 50);
  const Tables& tables = shippedTables();
  for (const int level : {50, 90, 140}) {
    player.request("test.model", "\"level\":" + std::to_string(level));
    const Formation own = modelFormation(tables, level, Care::Steady);
    player.request("cross.open");
    for (const DuelOpponent& other : player.state<CrossServer>("cross").offered) {
      const double wanted = other.points == easyPoints ? 80 : other.points == evenPoints ? 50 : 25;
      const Formation enemy = duelFormation(tables, other, own);
      EXPECT_NEAR(oddsOf(tables, own, enemy, 400), wanted, 15) << level << ' ' << other.points;
    }
  }
}

TEST(Contests, MeetOpponentsWhoFieldTanksOfTheirOwn) {
  const Formation own = modelFormation(shippedTables(), 90, Care::Steady);
  const auto tanksOf = [&own](const char* name, int64_t power) {
    std::vector<TankId> tanks;
    for (const auto& fighter :
         duelFormation(shippedTables(), {.name = name, .level = 90, .power = power}, own)) {
      tanks.push_back(fighter ? fighter->tank : TankId{});
    }
    return tanks;
  };
  EXPECT_NE(tanksOf("星辰车长赫柏", 100000), tanksOf("山地兵乔瓦尼", 100000));
  EXPECT_EQ(tanksOf("星辰车长赫柏", 100000), tanksOf("星辰车长赫柏", 200000));
}

TEST(Contests, OfferNoDuelThatHasBecomeHarderOrEasierThanTold) {
  TestServer test;
  Commander1 one(test, 1, 50, 1), other(test, 2, 50, 2);
  const auto compete = [](Commander1& player, size_t opponent) {
    player.request("cross.open");
    return TestClient::code(
        player.request("cross.compete", "\"opponent\":" + std::to_string(opponent)));
  };
  for (Commander1* player : {&one, &other, &one}) ASSERT_EQ(compete(*player, 0), 0);
  const auto drawn = one.state<CrossServer>("cross");
  const auto met = std::ranges::find(drawn.offered, "选手2", &DuelOpponent::name);
  ASSERT_NE(met, drawn.offered.end());
  EXPECT_EQ(met->district, "钢铁洪流");
  const std::string fight = "\"opponent\":" + std::to_string(met - drawn.offered.begin());

  other.request("test.weaken");
  EXPECT_EQ(TestClient::code(one.request("cross.compete", fight)), codeOf(opponentChanged));
  EXPECT_EQ(one.state<CrossServer>("cross").attempts.left(crossTerms, test.now),
            drawn.attempts.left(crossTerms, test.now));
  EXPECT_EQ(compete(one, 0), 0);

  // Nor can opponents be drawn for a weak formation and fought with a strong one. For the weak one
  // others are drawn.
  one.request("cross.open");
  const int64_t easy = one.state<CrossServer>("cross").offered.at(0).power;
  one.request("test.weaken");
  ASSERT_EQ(compete(one, 2), 0);
  one.request("cross.open");
  EXPECT_LT(one.state<CrossServer>("cross").offered.at(0).power, easy);
  one.request("test.contest", R"("level":50)");
  EXPECT_EQ(TestClient::code(one.request("cross.compete", R"("opponent":2)")),
            codeOf(opponentChanged));
}

TEST(Contests, AcrossDistrictsMeetOnlyTheOthers) {
  TestServer test;
  Commander1 player(test, 1, 50), neighbour(test, 2, 50);
  for (Commander1* next : {&neighbour, &player}) {
    for (int fight = 0; fight < 4; ++fight) {
      next->request("cross.open");
      const auto offered = next->state<CrossServer>("cross").offered;
      ASSERT_EQ(offered.size(), 3u);
      for (const DuelOpponent& other : offered) EXPECT_NE(other.district, "第26军团");
      ASSERT_EQ(TestClient::code(next->request("cross.compete", R"("opponent":0)")), 0);
    }
  }
}

TEST(Contests, PayWhoLosesEveryDuel) {
  TestServer test;
  test.now = startOfDay(4 + 28 * 700) + hours(12);  // a Monday on which the olympics begin
  Commander1 player(test, 1, 50);
  for (const std::string contest : {"olympics", "cross"}) {
    player.request("test.contest", R"("level":50)");
    ASSERT_EQ(TestClient::code(player.request(contest + ".open")), 0);
    player.request("test.weaken");
    ASSERT_EQ(TestClient::code(player.request(contest + ".compete", R"("opponent":2)")), 0);
  }
  EXPECT_EQ(player.state<Olympics>("olympics").points, 0);
  test.now += days(8);
  std::set<int> paid;
  for (const auto& [id, mail] : player.state<Mailbox>("mails").mails) {
    if (mail.hasAwards()) paid.insert(mail.body);
  }
  EXPECT_TRUE(paid.contains(6043) && paid.contains(6045));
}

}  // namespace
