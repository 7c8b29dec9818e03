#include "rules/garage/Training.h"

#include <gtest/gtest.h>

#include "TestServer.h"
#include "server/Request.h"

namespace {

// A commander of level 30 with two tanks.
const Feature setUp{{"test.training",
                     [](Request& request) -> Outcome {
                       request.player().edit<Commander>().level = 30;
                       request.grant({{1, AwardType::Tank, 18}, {1, AwardType::Tank, 13}});
                       request.grant({{2'000'000, AwardType::Silver, 0},
                                      {60, AwardType::Diamond, 0},
                                      {60, AwardType::TankExpCard, 0}});
                       return done;
                     }},
                    {"test.veteran",
                     [](Request& request) -> Outcome {
                       request.player().edit<Garage>().tanks.at(TankId{13}).level = 50;
                       return done;
                     }},
                    {"test.nearly_full", [](Request& request) -> Outcome {
                       OwnedTank& tank = request.player().edit<Garage>().tanks.at(TankId{13});
                       tank.level = levelCapOf(request.player(), tank);
                       tank.exp = expToNext(tank.level) - 100;
                       return done;
                     }}};

class Training : public testing::Test {
 protected:
  Training() {
    client.play();
    client.request("test.training");
  }

  // The player as a client that logs in anew sees them.
  Player player() {
    const Json state = client.request("district.enter", R"("district":1)")["state"];
    Player player;
    Fields::read(state["commander"], player.edit<Commander>());
    Fields::read(state["garage"], player.edit<Garage>());
    if (state["training"].exists()) Fields::read(state["training"], player.edit<TrainingGround>());
    return player;
  }
  OwnedTank tank(int id) { return player().get<Garage>().tanks.at(TankId{id}); }
  int ask(const std::string& what, const std::string& arguments) {
    return TestClient::code(client.request("training." + what, arguments));
  }

  TestServer test;
  TestClient client{test};
};

TEST_F(Training, GoesOnWhileThePlayerIsAwayAndEndsByItself) {
  EXPECT_EQ(ask("start", R"("tank":18,"option":1)"), 0);
  test.now += minutes(10);
  EXPECT_EQ(tank(18).level, 4);
  EXPECT_EQ(tank(18).exp, 1200 - 60 - 240 - 540);
  test.now += days(3);
  OwnedTank whole;
  gainExp(player(), whole, 2 * hours(8));
  EXPECT_EQ(tank(18).level, whole.level);
  EXPECT_EQ(tank(18).exp, whole.exp);
  EXPECT_EQ(slotOf(player(), TankId{18}), nullptr);
}

TEST_F(Training, StoppingKeepsWhatWasLearned) {
  ask("start", R"("tank":18,"option":2)");
  test.now += 20;
  EXPECT_EQ(ask("stop", R"("tank":18)"), 0);
  test.now += hours(1);
  EXPECT_EQ(tank(18).exp, 40);
}

TEST_F(Training, AnUpgradeCountsFromThenOn) {
  ask("start", R"("tank":18,"option":1)");
  test.now += 20;
  EXPECT_EQ(ask("upgrade_slot", R"("slot":1)"), 0);
  test.now += 4;
  ask("stop", R"("tank":18)");
  EXPECT_EQ(tank(18).exp, 40 + 4 * 2 * 5 / 4);
}

// The question before an upgrade tells the yield, whatever the lesson is paid with.
TEST(TrainingSlots, YieldAsMuchMoreInEveryLesson) {
  for (const bool intensive : {false, true}) {
    const int64_t plain = expOf({.quality = 1, .intensive = intensive}, hours(8));
    const int64_t best = expOf({.quality = highestSlotQuality, .intensive = intensive}, hours(8));
    EXPECT_EQ(best, plain * slotYield(highestSlotQuality) / slotYield(1)) << intensive;
  }
}

TEST_F(Training, TheHighestLevelFollowsTheCommanderAndReforms) {
  client.request("test.veteran");
  ask("start", R"("tank":13,"option":1)");
  EXPECT_EQ(ask("reform", R"("tank":13)"), codeOf(alreadyTraining));
  ask("stop", R"("tank":13)");
  const int64_t silver = amountOf(player(), AwardType::Silver, test.now);
  EXPECT_EQ(ask("reform", R"("tank":13)"), 0);
  const OwnedTank reformed = tank(13);
  EXPECT_EQ(reformed.level, 1);
  EXPECT_EQ(reformed.reforms, 1);
  EXPECT_EQ(levelCapOf(player(), reformed), levelCapOf(player(), tank(18)) + 5);
  EXPECT_EQ(amountOf(player(), AwardType::Silver, test.now), silver - reformPrice(0));

  // The returned cards lead back to most of what it knew.
  while (ask("use_cards", R"("tank":13,"cards":500)") == 0) {
  }
  EXPECT_GE(tank(13).level, 44);
  EXPECT_EQ(amountOf(player(), AwardType::TankExpCard, test.now), 440);
}

TEST_F(Training, TellsWhatTheTankHadRoomFor) {
  client.request("test.nearly_full");
  EXPECT_EQ(client.request("training.use_cards", R"("tank":13,"cards":1)")["exp"].integer(), 100);
  client.request("test.nearly_full");
  ask("start", R"("tank":13,"option":1)");
  EXPECT_EQ(client.request("training.rapid", R"("tank":13)")["exp"].integer(), 100);
}

TEST_F(Training, RefusesWhatCannotBe) {
  struct {
    const char* request;
    const char* arguments;
    int code;
  } const steps[] = {
      {"start", R"("tank":1,"option":1)", codeOf(tankNotOwned)},
      {"start", R"("tank":18,"option":0)", codeOf(notUnderstood)},
      {"start", R"("tank":18,"option":5)", codeOf(notUnderstood)},
      {"stop", R"("tank":0)", codeOf(notTraining)},
      {"rapid", R"("tank":18)", codeOf(notTraining)},
      {"start", R"("tank":18,"option":3)", 0},
      {"start", R"("tank":18,"option":1)", codeOf(alreadyTraining)},
      {"reform", R"("tank":18)", codeOf(reformLevelTooLow)},
      {"open_slot", R"("slot":4)", codeOf(previousSlotClosed)},
      {"upgrade_slot", R"("slot":3)", codeOf(slotClosed)},
      {"open_slot", R"("slot":7)", codeOf(notUnderstood)},
      {"upgrade_slot", R"("slot":0)", codeOf(notUnderstood)},
      {"open_slot", R"("slot":3)", 0},
      {"upgrade_slot", R"("slot":3)", 0},
      {"upgrade_slot", R"("slot":3)", codeOf(shortOf(AwardType::Diamond))},
      {"use_cards", R"("tank":13,"cards":500)", codeOf(cardsShort)},
      {"use_cards", R"("tank":13,"cards":-5)", codeOf(notUnderstood)},
      {"use_cards", R"("tank":13,"cards":50)", 0},
  };
  for (const auto& [request, arguments, code] : steps) {
    EXPECT_EQ(ask(request, arguments), code) << request << ' ' << arguments;
  }
  for (int i = 0; i < 3; ++i) ask("rapid", R"("tank":18)");
  EXPECT_EQ(amountOf(player(), AwardType::Silver, test.now), 2'000'000 - 20'000);
  EXPECT_EQ(amountOf(player(), AwardType::Diamond, test.now), 60 - 6 - 50 - 1 - 1 - 2);
}

}  // namespace
