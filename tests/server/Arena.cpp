#include "rules/contest/Arena.h"

#include <gtest/gtest.h>

#include <set>

#include "TestServer.h"
#include "rules/Holdings.h"
#include "rules/Mail.h"
#include "rules/Notice.h"
#include "rules/battle/FightRecord.h"
#include "rules/garage/TankStrength.h"
#include "server/Request.h"

namespace {

// A commander of that level whose only tank is as strong as wanted.
const Feature help{{"test.arena",
                    [](Request& request) -> Outcome {
                      request.player().edit<Commander>().level = 40;
                      auto& garage = request.player().edit<Garage>();
                      garage.tanks[TankId{47}] = {.level = request.arg<int>("strength")};
                      garage.formation = {TankId{47}};
                      return done;
                    }},
                   {"test.arena_offer",
                    [](Request& request) -> Outcome {
                      request.player().edit<Arena>().offered = {request.arg<int64_t>("place")};
                      return done;
                    }},
                   {"test.arena_state", [](Request& request) -> Outcome {
                      request.answer("who", request.playerId());
                      request.answer("arena", request.player().get<Arena>());
                      request.answer("mails", request.player().get<Mailbox>());
                      request.answer("notices", request.player().get<Notices>());
                      return done;
                    }}};

struct Fighter1 : TestClient {
  static std::string key(int number) {
    return std::to_string(1000 + number) + std::string(32, 'k');
  }
  Fighter1(TestServer& test, int number, int strength)
      : TestClient(test, key(number), "device " + std::to_string(number)) {
    play("选手" + std::to_string(number));
    request("test.arena", "\"strength\":" + std::to_string(strength));
    request("arena.open");
  }
  Json challenge(int64_t place, int64_t holder) {
    request("test.arena_offer", "\"place\":" + std::to_string(place));
    return request("arena.challenge",
                   "\"place\":" + std::to_string(place) + ",\"player\":" + std::to_string(holder));
  }
  template <class T>
  T state(const char* name) {
    T value{};
    Fields::read(request("test.arena_state")[name], value);
    return value;
  }
  int64_t id() { return state<int64_t>("who"); }
  Arena arena() { return state<Arena>("arena"); }
};

TEST(ArenaRules, AClimbIsPaidByTheBandsItLeadsThrough) {
  const Tables& tables = shippedTables();
  const auto award = [&](int64_t from, int64_t to) {
    return arenaClimbAward(tables, to) - arenaClimbAward(tables, from);
  };
  EXPECT_EQ(award(15, 12), 150);
  EXPECT_EQ(award(250, 230), 20);
  EXPECT_EQ(award(20'500, 20'001), 0);
  EXPECT_EQ(award(20'000, 1), 2940);
}

TEST(ArenaRules, OpponentsAreOthersAndReachable) {
  Random random(7);
  for (int64_t own = 1; own < 30'000; own = own * 5 / 4 + 1) {
    const int64_t lost = own * random.between(40, 99) / 100;
    const auto places = drawArenaPlaces(own, lost, random);
    EXPECT_EQ(std::set(places.begin(), places.end()).size(), 5u) << own;
    EXPECT_EQ(std::ranges::count(places, lost), lost > 0) << own << " after " << lost;
    EXPECT_FALSE(std::set(places.begin(), places.end()).contains(own)) << own;
    EXPECT_GE(places.front(), 1);
    EXPECT_TRUE(own == 1 || places.front() < own);
  }
}

TEST(ArenaRules, HoldersOfNeighbouringPlacesDifferAndAreAsStrong) {
  const Tables& tables = shippedTables();
  struct {
    int64_t first, last, step;
  } const cases[] = {{19'100, 20'000, 100}, {700, 720, 1}, {33, 49, 1}};
  for (const auto& [first, last, step] : cases) {
    std::set<std::vector<TankId>> looks;
    std::set<int64_t> powers;
    for (int64_t place = first; place <= last; place += step) {
      std::vector<TankId> tanks;
      const Formation formation =
          formationOf(tables.of<Monster>("arena_monster"), arenaStageAt(tables, place).enemies);
      for (const auto& fighter : formation) tanks.push_back(fighter ? fighter->tank : TankId{});
      looks.insert(tanks);
      powers.insert(fightPower(formation));
    }
    EXPECT_GE(looks.size(), 4u) << first;
    EXPECT_EQ(powers.size(), 1u) << first;
  }
}

TEST(ArenaPlaces, MadeUpHoldersBearTheLevelOfTheirStrength) {
  TestServer test;
  Fighter1 fighter(test, 1, 1);
  const auto levelAt = [&](int64_t place) {
    return fighter.challenge(place, 0)["fight"]["defender"]["level"].integer();
  };
  EXPECT_EQ(levelAt(19'990), 16);
  EXPECT_GT(levelAt(450), 50);
  EXPECT_GT(levelAt(60), 90);
}

TEST(ArenaPlaces, AreNotFoughtForAgainstAStrongerHolderThanShown) {
  TestServer test;
  Fighter1 fighter(test, 1, 300);
  fighter.request("test.arena_offer", R"("place":450)");
  const std::string shown = R"("place":450,"player":0,"power":1)";
  EXPECT_EQ(TestClient::code(fighter.request("arena.challenge", shown)), codeOf(enemyStronger));
  EXPECT_EQ(arenaFightsLeft(fighter.player, test.now), arenaTerms.free);
}

TEST(ArenaPlaces, HaveOneHolderForAllWhoAsk) {
  TestServer test;
  std::vector<std::unique_ptr<Fighter1>> fighters;
  for (int number = 0; number < 30; ++number) {
    fighters.push_back(std::make_unique<Fighter1>(test, number, 300));
  }
  // All want the same places, which they saw free at the same moment.
  int won = 0, late = 0;
  for (int64_t round = 0; round < 10; ++round) {
    for (auto& fighter : fighters) {
      const int code = TestClient::code(fighter->challenge(5000 - round, 0));
      EXPECT_TRUE(code == 0 || code == codeOf(arenaPlaceChanged)) << code;
      ++(code == 0 ? won : late);
    }
  }
  EXPECT_EQ(won, 10);
  EXPECT_EQ(late, 290);
  std::set<int64_t> places;
  for (auto& fighter : fighters) {
    const int64_t place = fighter->arena().place;
    EXPECT_TRUE(places.insert(place).second) << place;
  }
  const auto doubles = test.server->storage().find(
      "SELECT count(*) - count(DISTINCT score) + count(*) - count(DISTINCT owner) FROM standing "
      "WHERE ranking = 'arena'",
      {});
  EXPECT_EQ(doubles, 0);
}

TEST(ArenaPlaces, AreExchangedAndTheLoserIsTold) {
  TestServer test;
  Fighter1 first(test, 1, 1), second(test, 2, 300);
  EXPECT_EQ(first.arena().place, 20'000);
  EXPECT_EQ(second.arena().place, 20'001);
  const int64_t firstId = first.id();
  EXPECT_EQ(TestClient::code(second.challenge(20'000, firstId)), 0);
  EXPECT_EQ(first.arena().place, 20'001);
  EXPECT_EQ(second.arena().place, 20'000);
  EXPECT_EQ(second.arena().wins, 1);
  const auto told = first.state<Notices>("notices").unseen;
  ASSERT_EQ(told.size(), 1u);
  const std::string lost = std::to_string(told.begin()->second.fight);
  EXPECT_EQ(TestClient::code(first.request("fight.watch", "\"fight\":" + lost)), 0);
  // The loser keeps their place.
  EXPECT_EQ(TestClient::code(first.challenge(20'000, second.id())), 0);
  EXPECT_EQ(first.arena().place, 20'001);
}

TEST(ArenaFights, TellBeforeHowTheyWouldEnd) {
  TestServer test;
  const auto oddsOf = [&](int number, int strength) {
    Fighter1 fighter(test, number, strength);
    std::vector<ArenaOpponent> opponents;
    Fields::read(fighter.request("arena.open")["opponents"], opponents);
    int sum = 0;
    for (const ArenaOpponent& opponent : opponents) sum += opponent.odds;
    return sum / std::ssize(opponents);
  };
  EXPECT_LT(oddsOf(1, 1), 90);
  EXPECT_EQ(oddsOf(2, 1000), 100);
}

TEST(ArenaNights, PayOnceAlsoIfTheServerRestarts) {
  TestServer test;
  test.now = startOfDay(20'000) + hours(20);
  { Fighter1 fighter(test, 1, 300); }
  test.now = startOfDay(20'000) + hours(22) + 1;
  for (int start = 0; start < 3; ++start) test.restart();
  TestClient fighter(test, Fighter1::key(1));
  fighter.lastId = 100;
  Mailbox box;
  Fields::read(fighter.request("test.arena_state")["mails"], box);
  const auto isAward = [](const auto& mail) { return mail.second.body == 6003; };
  EXPECT_EQ(std::count_if(box.mails.begin(), box.mails.end(), isAward), 1);
}

TEST(ArenaEvenings, ArePaidByThePlaceHeldThen) {
  TestServer test;
  test.now = startOfDay(20'000) + hours(12);
  Fighter1 absent(test, 1, 1), winner(test, 2, 300);
  const int64_t absentId = absent.id();
  test.now += days(2);
  EXPECT_EQ(TestClient::code(winner.challenge(20'000, absentId)), 0);
  test.now += days(1);
  const auto paid = [](Fighter1& fighter) {
    std::vector<std::pair<int64_t, std::string>> paid;
    for (const auto& [id, mail] : fighter.state<Mailbox>("mails").mails) {
      if (mail.body != 6003) continue;
      EXPECT_EQ(hourOf(mail.time), 22);
      paid.emplace_back(dayOf(mail.time) - 20'000, mail.parameters.at(0));
    }
    return paid;
  };
  using Paid = std::vector<std::pair<int64_t, std::string>>;
  EXPECT_EQ(paid(absent), (Paid{{0, "20000"}, {1, "20000"}, {2, "20001"}}));
  EXPECT_EQ(paid(absent).size(), 3u);
}

TEST(ArenaNights, BringRivalsForAPlaceThatIsHeldTooLightly) {
  TestServer test;
  Fighter1 fighter(test, 1, 300);
  ASSERT_EQ(TestClient::code(fighter.challenge(1000, 0)), 0);
  ASSERT_EQ(fighter.arena().place, 1000);
  fighter.request("test.arena", "\"strength\":1");
  for (int day = 0; day < 5; ++day) test.now += days(1), fighter.request("arena.open");
  EXPECT_GT(fighter.arena().place, 1000);
  EXPECT_LT(fighter.arena().place, 2000);
  EXPECT_FALSE(fighter.state<Notices>("notices").unseen.empty());
}

TEST(ArenaCards, TakeFiveWins) {
  TestServer test;
  Fighter1 fighter(test, 1, 300);
  for (int win = 0; win < winsForCard; ++win) {
    EXPECT_EQ(TestClient::code(fighter.request("arena.draw_card")), codeOf(noArenaCard));
    ASSERT_EQ(TestClient::code(fighter.challenge(15'000 - win, 0)), 0);
  }
  const Json answer = fighter.request("arena.draw_card");
  AwardList awards, others;
  Fields::read(answer["awards"], awards);
  Fields::read(answer["others"], others);
  EXPECT_GE(awards.size(), 1u);
  EXPECT_EQ(others.size(), 4u);
  EXPECT_EQ(fighter.arena().wins, 0);
}

}  // namespace
