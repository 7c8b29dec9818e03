#include <gmock/gmock.h>

#include <memory>
#include <regex>

#include "TestServer.h"
#include "rules/Account.h"
#include "rules/Mail.h"
#include "rules/Recharge.h"
#include "rules/Tally.h"
#include "rules/daily/SignIn.h"
#include "rules/event/RechargeEvents.h"
#include "rules/garage/Training.h"
#include "rules/legion/LegionWar.h"
#include "rules/mine/Mine.h"
#include "rules/shop/Recruitment.h"
#include "server/legion/Legion.h"
#include "server/storage/Storage.h"

// The server's clock was weeks ahead for a while, and is right again.

namespace {

const Feature help{{"test.wrong_clock",
                    [](Request& request) -> Outcome {
                      request.player().edit<Commander>().level = 60;
                      request.grant({{100'000'000, AwardType::Silver, 0},
                                     {100'000, AwardType::Diamond, 0},
                                     {1, AwardType::Tank, 18},
                                     {1, AwardType::Tank, 13}});
                      return done;
                    }},
                   {"test.legion_lived", [](Request& request) -> Outcome {
                      const LegionId id = request.player().get<Membership>().legion;
                      request.answer("lived", legionState(request, id).lived);
                      return done;
                    }}};

struct Citizen : TestClient {
  static std::string key(char letter) { return std::string(32, letter); }
  Citizen(TestServer& test, char letter, const std::string& name) : TestClient(test, key(letter)) {
    play(name);
    request("test.wrong_clock");
  }
  // Back after a restart of the server.
  Citizen(TestServer& test, char letter) : TestClient(test, key(letter)) {
    static int returns = 0;
    lastId = 1000 * ++returns;  // above those of the time before
    request("state.refresh", R"("whole":true)");
  }
  int ask(const std::string& what, const std::string& arguments = "") {
    return code(request(what, arguments));
  }
  // Those with this body that came after another.
  int mails(int body, int64_t after = 0) {
    ask("state.refresh", R"("whole":true)");
    return static_cast<int>(
        std::ranges::count_if(player.get<Mailbox>().mails, [&](const auto& entry) {
          return entry.first > MailId{after} && entry.second.body == body;
        }));
  }
  void buy(const std::string& product) {
    const std::string order(
        request("recharge.order", "\"product\":\"" + product + '"')["order"].text());
    ASSERT_EQ(ask("recharge.confirm", "\"receipt\":\"" + order + '"'), 0);
  }
};

constexpr Time ahead = days(22) + hours(3);
constexpr int arenaAward = 6003, bossAward = 6041, warEntry = 6036;

// Whether the server was restarted meanwhile.
struct WrongClock : testing::TestWithParam<bool> {
  WrongClock() { test.now += hours(12) - (test.now + hours(8)) % days(1); }  // a noon
  void setBack(Time by = ahead) {
    test.now -= by;
    test.server->tick();  // as it does by itself
    if (!GetParam()) return;
    anna.reset(), boris.reset();
    test.restart();
    anna = std::make_unique<Citizen>(test, 'a');
    boris = std::make_unique<Citizen>(test, 'b');
  }
  TestServer test;
  std::unique_ptr<Citizen> anna = std::make_unique<Citizen>(test, 'a', "安娜");
  std::unique_ptr<Citizen> boris = std::make_unique<Citizen>(test, 'b', "鲍里斯");
};

TEST_P(WrongClock, HoldsUpNothing) {
  const std::string line = R"("channel":1,"text":"报到")";
  ASSERT_EQ(anna->ask("legion.found", R"("name":"铁壁先锋")"), 0);
  const auto legion = std::to_string(int64_t(anna->player.get<Membership>().legion));
  ASSERT_EQ(boris->ask("legion.apply", "\"legion\":" + legion), 0);
  ASSERT_EQ(anna->ask("mine.harvest"), 0);

  test.now += ahead;
  for (int spoken = 0; spoken < 5; ++spoken) ASSERT_EQ(anna->ask("chat.send", line), 0);
  anna->ask("mine.harvest");
  anna->ask("headquarters_support.claim");
  anna->ask("legion.view");
  ASSERT_EQ(boris->ask("legion.leave"), 0);
  test.now += 5;
  setBack();

  test.now += 15;
  EXPECT_EQ(anna->ask("chat.send", line), 0);
  EXPECT_EQ(boris->ask("legion.apply", "\"legion\":" + legion), codeOf(leftLately));
  test.now += hours(12);
  EXPECT_EQ(boris->ask("legion.apply", "\"legion\":" + legion), 0);
  anna->ask("legion.view");
  EXPECT_GT(anna->request("test.legion_lived")["lived"].integer(), test.now - hours(1));
  EXPECT_LE(anna->request("test.legion_lived")["lived"].integer(), test.now);
  EXPECT_GT(mineStock(shippedTables(), anna->player, test.now), 0);
}

TEST_P(WrongClock, LeavesDeadlinesWhatWasLeftOfThem) {
  const auto train = [](int tank, int option) {
    return "\"tank\":" + std::to_string(tank) + ",\"option\":" + std::to_string(option);
  };
  const std::string draw = R"("card":1,"draw":0)";
  anna->buy("yk30");
  const int cardLeft = daysLeft(anna->player, 1, test.now);
  ASSERT_GT(cardLeft, 20);
  test.now += ahead;
  boris->buy("yk30");
  ASSERT_EQ(boris->ask("training.start", train(18, 2)), 0);  // for a day
  anna->ask("state.refresh");                                // or her session would be over
  test.now += hours(6);
  boris->ask("state.refresh");
  ASSERT_EQ(boris->ask("recruit.draw", draw), 0);
  setBack();
  anna->ask("state.refresh"), boris->ask("state.refresh");
  EXPECT_EQ(daysLeft(anna->player, 1, test.now), cardLeft);
  EXPECT_NEAR(daysLeft(boris->player, 1, test.now), cardLeft, 1);
  const auto& slots = boris->player.get<TrainingGround>().slots;
  const auto slot = std::ranges::find(slots, TankId{18}, &TrainingSlot::tank);
  ASSERT_NE(slot, slots.end());
  EXPECT_NEAR(double(slot->end - test.now), double(hours(18)), 60);
  EXPECT_EQ(boris->ask("recruit.draw", draw), codeOf(noFreeDraw));
  test.now += freeDrawWait(RecruitCard::Field);
  EXPECT_EQ(boris->ask("recruit.draw", draw), 0);
}

TEST_P(WrongClock, CostsNoMoreThanALogin) {
  anna->buy("yk30");
  const int cardLeft = daysLeft(anna->player, 1, test.now);
  test.now += ahead;
  for (int hour = 0; hour < 3; ++hour) {  // in which sessions end that seem to be unused for weeks
    boris->ask("state.refresh");
    test.now += hours(1);
  }
  setBack();
  const int code = anna->ask("state.refresh");
  EXPECT_EQ(code, GetParam() ? codeOf(loginRejected) : 0);
  if (code != 0) {
    ASSERT_EQ(anna->ask("account.resume", R"("token":")" + std::string(32, 't') + "安娜\""), 0);
    ASSERT_EQ(anna->ask("district.enter", R"("district":1)"), 0);
  }
  anna->ask("state.refresh", R"("whole":true)");
  EXPECT_EQ(anna->player.get<Commander>().level, 60);
  EXPECT_EQ(daysLeft(anna->player, 1, test.now), cardLeft);
}

INSTANTIATE_TEST_SUITE_P(Server, WrongClock, testing::Bool(),
                         [](const auto& info) { return info.param ? "Restarted" : "Running"; });

// What comes each day or on some evenings, after the clock was ahead by so much on a Wednesday.
struct WrongClockEvenings : testing::TestWithParam<std::tuple<Time, bool>> {
  static constexpr Time wednesday = startOfDay(19'683) + hours(12);

  TestServer test;
};

TEST_P(WrongClockEvenings, HoldsUpNoDayAndNoEvening) {
  const auto [by, isRestarted] = GetParam();
  test.now = wednesday - days(1);
  auto anna = std::make_unique<Citizen>(test, 'a', "安娜");
  auto boris = std::make_unique<Citizen>(test, 'b', "鲍里斯");
  ASSERT_EQ(anna->ask("legion.found", R"("name":"铁壁先锋")"), 0);
  for (Citizen* player : {&*anna, &*boris}) ASSERT_EQ(player->ask("arena.open"), 0);
  test.now = wednesday;
  WarState war;
  Fields::read(anna->request("legion_war.view")["war"], war);
  const size_t legions = war.scores.size();
  EXPECT_GT(legions, 0u);

  test.now += by;
  for (Citizen* player : {&*anna, &*boris}) {
    EXPECT_EQ(player->ask("world_boss.fight"), 0);
  }
  anna->ask("legion_war.view");
  test.now += 5;
  test.now -= by;
  if (isRestarted) {
    anna.reset(), boris.reset();
    test.restart();
    anna = std::make_unique<Citizen>(test, 'a');
    boris = std::make_unique<Citizen>(test, 'b');
  }
  for (Citizen* player : {&*anna, &*boris}) {
    EXPECT_EQ(player->ask("world_boss.fight"), 0);
  }
  const auto lastMail = [](Citizen& player) {
    player.ask("state.refresh", R"("whole":true)");
    return player.player.get<Mailbox>().lastMail;
  };
  const int64_t annas = lastMail(*anna), boriss = lastMail(*boris);
  Fields::read(anna->request("legion_war.view")["war"], war);
  EXPECT_EQ(war.scores.size(), legions);
  ASSERT_EQ(anna->ask("legion_war.enter"), 0);

  test.now = wednesday + hours(10);
  EXPECT_EQ(anna->mails(arenaAward, annas), 1);
  EXPECT_EQ(anna->mails(bossAward, annas), 1);
  test.now = wednesday + days(1);
  EXPECT_EQ(anna->ask("world_boss.fight"), 0);
  test.now = wednesday + hours(34);
  EXPECT_EQ(anna->mails(warEntry, annas), 1);
  EXPECT_EQ(anna->mails(bossAward, annas), 2);
  EXPECT_EQ(anna->mails(arenaAward, annas), 2);
  EXPECT_EQ(boris->mails(arenaAward, boriss), 2) << "both evenings, though he came only after them";
  EXPECT_EQ(boris->mails(bossAward, boriss), 1);
}

INSTANTIATE_TEST_SUITE_P(Server, WrongClockEvenings,
                         testing::Combine(testing::Values(days(1), ahead), testing::Bool()),
                         [](const auto& info) {
                           return "By" + std::to_string(std::get<0>(info.param) / days(1)) +
                                  "Days" + (std::get<1>(info.param) ? "Restarted" : "Running");
                         });

// What counts by day or belongs to an event that runs, after the clock was ahead by so much: by 0,
// until the event's next run.
struct WrongClockDays : testing::TestWithParam<std::tuple<Time, bool>> {
  // What an event has counted, by its name and act.
  static auto progressOf(const Player& player, Time now) {
    std::map<std::pair<std::string, int>, int64_t> progress;
    for (const TimedEvent* event : TimedEvent::all()) {
      const auto run = event->run(shippedTables(), player, now);
      for (const Act act : {Act::Recharged, Act::SpentDiamonds, Act::SpentEnergy, Act::LoggedIn}) {
        if (!run || !event->counts(act)) continue;
        progress[{event->name(), int(act)}] = tallyOf(player).since(run, *event, act);
      }
    }
    return progress;
  }
  TestServer test;
};

TEST_P(WrongClockDays, TakesNoDayAndNoProgress) {
  auto [by, isRestarted] = GetParam();
  test.now = startOfDay(dayOf(test.now)) + hours(12);
  auto anna = std::make_unique<Citizen>(test, 'a', "安娜");
  const auto runAt = [&](Time time) {
    return allRecharge.run(shippedTables(), anna->player, time);
  };
  const auto run = runAt(test.now).value();
  while (by == 0 || (std::get<0>(GetParam()) == 0 && runAt(test.now + by).value_or(run) == run)) {
    by += days(1);
  }
  const auto useUp = [&](const char* request) {
    int times = 0;
    while (anna->ask(request) == 0) ++times;
    return times;
  };
  anna->buy("yk30");
  EXPECT_EQ(useUp("sign.sign"), 1);
  const int energy = useUp("energy.buy");
  EXPECT_GT(energy, 0);
  const auto progress = progressOf(anna->player, test.now);
  EXPECT_TRUE(std::ranges::any_of(progress, [](auto& counted) { return counted.second > 0; }));

  test.now += by;
  EXPECT_EQ(useUp("sign.sign"), 1);
  EXPECT_EQ(useUp("energy.buy"), energy);
  anna->ask("pot.eat"), anna->ask("pot.open");
  anna->buy("yk30");
  test.now += 5;
  test.now -= by;
  test.server->tick();
  if (isRestarted) {
    anna.reset();
    test.restart();
    anna = std::make_unique<Citizen>(test, 'a');
  }
  anna->ask("state.refresh");
  for (const auto& [counted, count] : progressOf(anna->player, test.now)) {
    EXPECT_GE(count, progress.at(counted)) << counted.first;
  }
  EXPECT_GT(anna->player.get<SignIns>().thisMonth(test.now), 0);

  // Also for who only comes on the day that the clock had shown.
  test.now += by / days(1) * days(1);
  EXPECT_EQ(useUp("sign.sign"), 1);
  EXPECT_EQ(useUp("energy.buy"), energy);
  EXPECT_EQ(useUp("pot.eat"), 1);
}

INSTANTIATE_TEST_SUITE_P(Server, WrongClockDays,
                         testing::Combine(testing::Values(days(1), days(7), 0), testing::Bool()),
                         [](const auto& info) {
                           return "By" + std::to_string(std::get<0>(info.param) / days(1)) +
                                  "Days" + (std::get<1>(info.param) ? "Restarted" : "Running");
                         });

// A server that knows how much time has passed, whatever the machine's clock shows.
struct LeapingClock : testing::Test {
  LeapingClock() {
    test.now += hours(12) - (test.now + hours(8)) % days(1);
    test.passed = [this] { return passed; };
    restart();
    anna->ask("arena.open");
    pass(minutes(10));
    anna->ask("state.refresh");
  }
  void pass(Time time) { passed += time, test.now += time; }
  void restart() {
    anna.reset();
    test.restart();
    anna = std::make_unique<Citizen>(test, 'a');
  }
  Time gameTime() { return anna->request("state.refresh")["time"].integer(); }

  Time passed = 1000;
  TestServer test;
  std::unique_ptr<Citizen> anna = std::make_unique<Citizen>(test, 'a', "安娜");
};

struct ClockThatLeaps : LeapingClock, testing::WithParamInterface<std::pair<Time, bool>> {};

TEST_P(ClockThatLeaps, ForAMomentChangesNothing) {
  const auto [by, isRestarted] = GetParam();
  const auto score = [&] {
    return anna->request("ranking.list", R"("name":"world_boss")")["own"]["score"].integer();
  };
  const auto isTraining = [&] {
    return std::ranges::count(anna->player.get<TrainingGround>().slots, TankId{18},
                              &TrainingSlot::tank);
  };
  ASSERT_EQ(anna->ask("sign.sign"), 0);
  ASSERT_EQ(anna->ask("world_boss.fight"), 0);
  ASSERT_EQ(anna->ask("training.start", R"("tank":18,"option":2)"), 0);
  const int64_t reached = score();
  ASSERT_GT(reached, 0);
  const Time before = gameTime();

  test.now += by;
  if (isRestarted) restart();
  for (int second = 0; second < 2; ++second) {
    EXPECT_EQ(anna->ask("sign.sign"), codeOf(signedInAlready));
    pass(1);
  }
  test.now -= by;
  EXPECT_NEAR(double(gameTime()), double(before + 2), 1);
  EXPECT_EQ(anna->ask("sign.sign"), codeOf(signedInAlready));
  EXPECT_EQ(score(), reached);
  EXPECT_EQ(isTraining(), 1);
  EXPECT_EQ(anna->mails(arenaAward), 0);

  pass(hours(10));
  EXPECT_EQ(anna->mails(arenaAward), 1);
  EXPECT_EQ(anna->mails(bossAward), 1);
  EXPECT_EQ(gameTime(), test.now);
}

INSTANTIATE_TEST_SUITE_P(Server, ClockThatLeaps,
                         testing::Values(std::pair(-days(1), false), std::pair(ahead, false),
                                         std::pair(-days(1), true)),
                         [](const auto& info) {
                           return std::string(info.param.first < 0 ? "Behind" : "Ahead") +
                                  (info.param.second ? "Restarted" : "Running");
                         });

TEST_F(LeapingClock, IsFollowedOnceItHasSaidTheSameForLong) {
  for (const auto& [by, doubt] : {std::pair(days(3), minutes(10)), std::pair(-days(3), minutes(10)),
                                  std::pair(-days(3), hours(6))}) {
    test.now += by;
    pass(1);
    const Time before = gameTime();
    EXPECT_EQ(before, test.now - by);
    pass(doubt - minutes(1));
    EXPECT_EQ(gameTime(), before + doubt - minutes(1));
    pass(minutes(1));
    EXPECT_EQ(gameTime(), test.now);
  }
}

TEST_F(LeapingClock, ThatLearnsTheTimeHoursAfterAStartCostsNothing) {
  anna->buy("yk30");
  const int left = daysLeft(anna->player, 1, test.now);
  test.now -= days(400);
  restart();
  for (int hour = 0; hour < 5; ++hour, pass(hours(1))) anna->ask("state.refresh");
  test.now += days(400);
  for (int minute = 0; minute < 20; ++minute, pass(minutes(1))) anna->ask("state.refresh");
  EXPECT_EQ(daysLeft(anna->player, 1, test.now), left);
  EXPECT_EQ(gameTime(), test.now);
}

TEST_F(LeapingClock, ThatWasAheadForAnEveningHoldsUpOneAtMost) {
  int signedIn = 0;
  for (int evening = 0; evening < 10; ++evening) {
    pass(hours(22));
    if (evening < 2) test.now += evening == 0 ? days(30) : -days(30);
    restart();
    for (int part = 0; part < 12; ++part, pass(minutes(10))) {
      signedIn += anna->ask("sign.sign") == 0;
    }
  }
  EXPECT_GE(signedIn, 9);
}

TEST_F(LeapingClock, ThatWasAheadForAMomentOfAStartIsRightSoon) {
  test.now += days(40);
  restart();
  pass(30);
  test.now -= days(40);
  gameTime();
  pass(minutes(10));
  EXPECT_EQ(gameTime(), test.now);
}

TEST_F(LeapingClock, IsBelievedAtAStartUnlessItLiesBeforeWhatWasNoted) {
  test.now += days(3);
  restart();
  EXPECT_EQ(gameTime(), test.now) << "after an absence";
  test.now += days(3);
  pass(1);
  EXPECT_EQ(gameTime(), test.now) << "set right soon after a start";

  // Also by who never plays for long.
  const Time before = gameTime();
  test.now -= days(1);
  restart();
  EXPECT_NEAR(double(gameTime()), double(before), 60);
  pass(minutes(2));
  EXPECT_NEAR(double(gameTime()), double(before + minutes(2)), 60);
  pass(hours(6));
  restart();
  EXPECT_EQ(gameTime(), test.now);
}

TEST_F(LeapingClock, ThatWasAheadForLessThanAnHourIsWaitedFor) {
  for (const Time by : {Time{10}, minutes(14)}) {
    const int arenaAwards = anna->mails(arenaAward), bossAwards = anna->mails(bossAward);
    ASSERT_EQ(anna->ask("world_boss.fight"), 0);
    pass(hours(10) - (test.now + hours(20)) % days(1) - by / 2);
    test.now += by;
    restart();
    Time latest = gameTime();
    EXPECT_EQ(latest, test.now);
    test.now -= by;
    for (int minute = 0; minute < 60; ++minute) {
      EXPECT_GE(gameTime(), latest);
      latest = gameTime();
      pass(minutes(1));
    }
    EXPECT_EQ(gameTime(), test.now);
    EXPECT_EQ(anna->mails(arenaAward), arenaAwards + 1);
    EXPECT_EQ(anna->mails(bossAward), bossAwards + 1);
    pass(hours(14));
  }
}

// A stored time of another type than `Time` or `Deadline`, or the number of a day that isn't a
// `DayNumber`, wouldn't be mended. Those that name a month or an event's run needn't be.
TEST(StoredTimes, HaveATypeOfTheirOwn) {
  TestServer test;
  Citizen player(test, 'a', "安娜");
  player.buy("yk30");
  player.ask("legion.found", R"("name":"铁壁先锋")");
  for (const std::string& name : Feature::names()) {
    const bool isPlayers = !name.starts_with("test.") && !name.starts_with("account.") &&
                           !name.starts_with("role.") && !name.starts_with("legion.leave");
    if (!isPlayers) continue;
    for (const char* arguments : {"", R"("kind":1)", R"("count":1)", R"("tank":18,"option":1)",
                                  R"("card":1,"draw":0)", R"("checkpoint":1)", R"("row":1)"}) {
      player.ask(name, arguments);
    }
  }
  const std::set<std::string> periods{"run", "since", "month", "evening", "lastEvening"};
  const std::regex time("\"(\\w+)\":(1[67]\\d{8}|" + std::to_string(dayOf(test.now)) + ")\\b");
  int sections = 0;
  const auto check = [&](auto& row) {
    eachField(row.text(0), [&](std::string_view section, std::string_view json) {
      if (section == "_clock" || section == "_jobs") return;  // these follow the clock themselves
      Sections stored;
      stored.load(section, std::string(json));
      stored.mendTimes({.at = 1000});
      stored.eachWhole([&](const std::string&, const std::string& left) {
        ++sections;
        for (std::sregex_iterator match(left.begin(), left.end(), time), end; match != end; ++match)
          EXPECT_TRUE(periods.contains((*match)[1])) << section << ": " << (*match)[0];
      });
    });
  };
  test.server->storage().read("SELECT json FROM state", {}, check);
  test.server->storage().read("SELECT json FROM change", {}, check);
  EXPECT_GT(sections, 50);
}

}  // namespace
