// What others see of players who aren't in memory, and leave for them.
#include <gtest/gtest.h>

#include "TestServer.h"
#include "rules/Holdings.h"
#include "rules/Mail.h"
#include "rules/garage/TankStrength.h"
#include "rules/legion/Legion.h"
#include "server/Mail.h"
#include "server/Outline.h"
#include "server/legion/Legion.h"

namespace {

constexpr int gainsPerMail = 5;  // so many that some are taken in before the player comes

// Messages for these tests only, so that players are changed and looked at through ordinary
// requests to the server. Growing has to come before strengthening, which takes tank 47 as given.
const Feature help{
    {"test.absent_grow",
     [](Request& request) -> Outcome {
       request.player().edit<Commander>().level += 30;
       auto& garage = request.player().edit<Garage>();
       garage.tanks[TankId{47}] = {.level = request.arg<int>("strength")};
       // The fight power is reckoned from the formation, so the tank has to stand in it to count.
       garage.formation = {TankId{47}};
       return done;
     }},
    {"test.absent_strengthen",
     [](Request& request) -> Outcome {
       request.player().edit<Garage>().tanks.at(TankId{47}).level += 5;
       return done;
     }},
    {"test.absent_give",
     [](Request& request) -> Outcome {
       const auto player = request.arg<PlayerId>("player");
       // From is included, to is not. Each number goes into its mail as the parameter, which later
       // shows both the order and any loss or repeat.
       for (int number = request.arg<int>("from"); number < request.arg<int>("to"); ++number) {
         post(request, player, 6003, {std::to_string(number)}, {{1, AwardType::Diamond, 0}});
         for (int i = 0; i < gainsPerMail; ++i) {
           earn(request, player, "test", {{1, AwardType::Silver, 0}});
         }
       }
       // Asked after the gifts, so it also tells whether giving them loaded the player.
       request.answer("wasLoaded", request.isLoaded(player));
       return done;
     }},
    {"test.absent_look", [](Request& request) -> Outcome {
       const auto player = request.arg<PlayerId>("player");
       // Has to come first: request.player below loads the player, and wasLoaded would then say
       // nothing about the outline.
       const Outline seen = outlinesOf(request, {player}).front();
       request.answer("wasLoaded", request.isLoaded(player));
       const Player& real = request.player(player);
       // Answers differences, so 0 means that the outline agrees with the real player.
       request.answer("level", seen.level - real.get<Commander>().level);
       request.answer("power", seen.power - fightPower(formationOf(request.tables(), real)));
       return done;
     }}};

class AbsentPlayers : public testing::Test {
 protected:
  AbsentPlayers() {
    // Both clients are gone when the constructor ends, so the second player is absent in the tests
    // until something loads them.
    TestClient(test, keyOf('a')).play("甲方");
    TestClient absent(test, keyOf('b'));
    absent.play("乙方");
    id = static_cast<int64_t>(absent.player.get<Commander>().id);
    absent.request("test.absent_grow", R"("strength":40)");
    absent.request("test.absent_strengthen");
  }
  static std::string keyOf(char letter) { return std::string(32, letter); }
  Json ask(char who, const std::string& name, const std::string& arguments = "") {
    TestClient client(test, keyOf(who));
    // Each call makes a new client, so the ids go on from a counter in the fixture instead of
    // starting over.
    client.lastId = lastId += 10;
    return client.request(name, "\"player\":" + std::to_string(id) + arguments);
  }

  TestServer test;
  int64_t id = 0, lastId = 100;
};

TEST_F(AbsentPlayers, AreListedAsTheyLeftAndLoadedForItOnce) {
  // Each restart empties the memory. The first look has to load the player to make the outline;
  // later ones find it kept, even after another restart.
  for (const bool isLoaded : {true, false, false}) {
    test.restart();
    const Json seen = ask('a', "test.absent_look");
    EXPECT_EQ(seen["wasLoaded"].truth(), isLoaded);
    EXPECT_EQ(seen["level"].integer(), 0);
    EXPECT_EQ(seen["power"].integer(), 0);
  }
  // A change must not leave the kept outline behind: the power has to agree again after the
  // restart.
  ask('b', "test.absent_strengthen");
  test.restart();
  EXPECT_EQ(ask('a', "test.absent_look")["power"].integer(), 0);
}

TEST_F(AbsentPlayers, AreReadyForListsAfterANight) {
  test.now += days(1);
  // Another player's request after the clock has moved a day is enough to have the outline made;
  // the absent player sends nothing.
  ask('a', "state.refresh");
  test.restart();
  EXPECT_FALSE(ask('a', "test.absent_look")["wasLoaded"].truth());
}

TEST_F(AbsentPlayers, GetAllThatWasLeftForThemOnceAndInItsOrder) {
  const auto give = [&](int from, int to) {
    return ask('a', "test.absent_give",
               ",\"from\":" + std::to_string(from) + ",\"to\":" + std::to_string(to))["wasLoaded"]
        .truth();
  };
  // Each round gives 30 mails in three ways: 20 after a restart, 5 while the player is loaded and
  // 5 after another restart. In round 2 these are numbers 30 to 49, 50 to 54 and 55 to 59.
  for (int round = 1; round <= 5; ++round) {
    test.restart();
    const int first = (round - 1) * 30;
    const bool wasLoaded = give(first, first + 20);
    // The first 20 mails with their 100 gains mustn't load the player. Later rounds may, as more
    // has piled up by then.
    EXPECT_TRUE(round > 1 || !wasLoaded);
    ask('a', "test.absent_look");  // loads them
    EXPECT_TRUE(give(first + 20, first + 25));
    test.restart();
    give(first + 25, first + 30);
    // The second visit follows a restart and must find the same, so nothing is handed over twice.
    for (int visit = 0; visit < 2; ++visit) {
      Player player;
      player.apply(ask('b', "state.refresh", R"(,"whole":true)")["state"]);
      int next = 0;
      for (const auto& [number, mail] : player.get<Mailbox>().mails) {
        if (mail.body != 6003) continue;
        // The mails are walked in the order of their numbers, so counting up from 0 finds a gap, a
        // repeat or a swap.
        EXPECT_EQ(mail.parameters.front(), std::to_string(next++));
      }
      EXPECT_EQ(next, round * 30);
      AwardList gains;
      for (const LegionGain& gain : player.get<Membership>().gains) add(gains, gain.awards);
      ASSERT_EQ(gains.size(), 1u);
      // The gains are all silver and add up to one entry: after round 5 there are 150 mails, so
      // 750.
      EXPECT_EQ(gains.front().num, next * gainsPerMail);
      test.restart();
    }
  }
}

}  // namespace
