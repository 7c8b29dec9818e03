#include <gtest/gtest.h>

#include "TestServer.h"
#include "rules/Expense.h"
#include "rules/Holdings.h"
#include "rules/Mail.h"
#include "rules/Unlocks.h"
#include "rules/daily/Meal.h"
#include "rules/daily/Quiz.h"
#include "rules/daily/SignIn.h"
#include "rules/daily/Supply.h"
#include "rules/daily/Tasks.h"
#include "rules/event/GunnerTraining.h"
#include "rules/garage/Missions.h"
#include "server/Request.h"
#include "tests/server/Acts.h"

namespace {

const Feature help{
    {"test.set_up",
     [](Request& request) -> Outcome {
       auto& commander = request.player().edit<Commander>();
       commander.level = request.arg<int>("level");
       commander.resources[AwardType::Diamond] = 1000;
       return done;
     }},
    {"test.diamonds",
     [](Request& request) -> Outcome {
       request.answer("diamonds", amountOf(request.player(), AwardType::Diamond, 0, request.now()));
       return done;
     }},
    {"test.pay",
     [](Request& request) -> Outcome {
       return request.pay(AwardType::Diamond, request.arg<int64_t>("price"));
     }},
    // Three tanks of level 50, the last one of another level.
    {"test.formation",
     [](Request& request) -> Outcome {
       auto& garage = request.player().edit<Garage>();
       garage.formation = {};
       for (int i = 0; i < 3; ++i) {
         garage.formation[size_t(i)] = TankId{i + 1};
         garage.tanks[TankId{i + 1}].level = i == 2 ? request.arg<int>("last") : 50;
       }
       return done;
     }},
    {"test.do", [](Request& request) -> Outcome {
       announceMany(request, request.arg<Act>("act"), request.arg<int64_t>("count"));
       return done;
     }}};

template <class T>
T read(const Json& json) {
  T value{};
  Fields::read(json, value);
  return value;
}

struct DailyRoutine : testing::Test {
  DailyRoutine() {
    client.play();
    setUp(30);
  }
  void setUp(int level) { client.request("test.set_up", "\"level\":" + std::to_string(level)); }
  void act(Act act, int count) {
    client.request("test.do",
                   "\"act\":" + std::to_string(int(act)) + ",\"count\":" + std::to_string(count));
  }
  int code(const std::string& request, const std::string& arguments = "") {
    return client.code(client.request(request, arguments));
  }
  int claim(TaskFamily family, int task) {
    return code("task.claim",
                "\"family\":" + std::to_string(int(family)) + ",\"task\":" + std::to_string(task));
  }
  // Sets the clock to the next time that it shows this hour in China.
  void waitFor(int hour) {
    do test.now = startOfDay(dayOf(test.now)) + hours(hourOf(test.now) + 1);
    while (hourOf(test.now) != hour);
  }

  TestServer test;
  TestClient client{test};
};

TEST_F(DailyRoutine, DailyTasksArePaidOnceADayForWhatWasDone) {
  const int strengthen = 5;
  EXPECT_EQ(claim(TaskFamily::Daily, strengthen), codeOf(awardNotEarned));
  act(Act::StrengthenedEquip, 2);
  EXPECT_EQ(claim(TaskFamily::Daily, strengthen), codeOf(awardNotEarned));
  act(Act::StrengthenedEquip, 1);
  EXPECT_EQ(claim(TaskFamily::Daily, strengthen), 0);
  EXPECT_EQ(claim(TaskFamily::Daily, strengthen), codeOf(awardClaimed));
  waitFor(taskHour);
  EXPECT_EQ(claim(TaskFamily::Daily, strengthen), codeOf(awardNotEarned));
}

TEST_F(DailyRoutine, TasksDoneAndNotClaimedArePaidByMailOnce) {
  const auto mails = [&] {
    int mails = 0;
    for (const auto& [id, mail] : client.player.get<Mailbox>().mails) {
      if (mail.body != 6340) continue;
      ++mails;
      EXPECT_EQ(mail.awards,
                (AwardList{{50, AwardType::Diamond, 0}, {5, AwardType::TankExpCard, 0}}));
    }
    return mails;
  };
  act(Act::StrengthenedEquip, 3);
  waitFor(taskHour);
  test.now += days(2);
  act(Act::StrengthenedEquip, 1);
  EXPECT_EQ(mails(), 1);
  EXPECT_EQ(claim(TaskFamily::Daily, 1), 0);
  waitFor(taskHour);
  act(Act::StrengthenedEquip, 1);
  EXPECT_EQ(mails(), 1);
}

TEST_F(DailyRoutine, ChainsOfferOneTaskAfterTheOther) {
  const int level5 = 26, level10 = 27, level50 = 32;
  EXPECT_EQ(claim(TaskFamily::Chain, level10), codeOf(awardClaimed));  // not yet offered
  EXPECT_EQ(claim(TaskFamily::Chain, level5), 0);
  EXPECT_EQ(claim(TaskFamily::Chain, level5), codeOf(awardClaimed));
  EXPECT_EQ(claim(TaskFamily::Chain, level10), 0);
  for (int task = level10 + 1; task <= 30; ++task) EXPECT_EQ(claim(TaskFamily::Chain, task), 0);
  EXPECT_EQ(claim(TaskFamily::Chain, 31), codeOf(awardNotEarned));  // level 40
  EXPECT_EQ(claim(TaskFamily::Chain, level50), codeOf(awardClaimed));
}

TEST_F(DailyRoutine, TheTankFurthestBehindTellsTheLevelOfAll) {
  constexpr int allAtLevel10 = 22;
  const auto have = [&] {
    for (const auto& offered : offeredTasks(shippedTables(), client.player, test.now)) {
      if (offered.family == TaskFamily::Chain && offered.task->id == allAtLevel10)
        return offered.progress.have;
    }
    return int64_t{-1};
  };
  client.request("test.formation", R"("last":9)");
  EXPECT_EQ(have(), 9);
  EXPECT_EQ(claim(TaskFamily::Chain, allAtLevel10), codeOf(awardNotEarned));
  client.request("test.formation", R"("last":10)");  // empty places ask for nothing
  EXPECT_EQ(claim(TaskFamily::Chain, allAtLevel10), 0);
}

TEST_F(DailyRoutine, APersonIsAskedBeforeALargePriceIsPaid) {
  const auto buy = [&](int price, const char* more) {
    return client.request("test.pay", "\"price\":" + std::to_string(price) + more);
  };
  const auto diamonds = [&] { return client.request("test.diamonds")["diamonds"].integer(); };
  constexpr const char* asks = R"(,"asks":true)";
  const Json question = buy(900, asks);
  EXPECT_EQ(client.code(question), codeOf(asksFirst));
  EXPECT_EQ(read<AwardList>(question["price"]), (AwardList{{900, AwardType::Diamond, 0}}));
  EXPECT_EQ(diamonds(), 1000);
  EXPECT_EQ(client.code(buy(300, asks)), 0);
  EXPECT_EQ(client.code(buy(390, asks)), codeOf(asksFirst)) << "more than half of what is left";
  EXPECT_EQ(client.code(buy(390, "")), 0);  // agreed to
  EXPECT_EQ(diamonds(), 310);
  EXPECT_EQ(client.code(buy(180, asks)), 0) << "earned again within a day";
  EXPECT_EQ(client.code(buy(900, asks)), codeOf(shortOf(AwardType::Diamond)));
}

TEST_F(DailyRoutine, SuppliesAreFreeThenPaidThenOver) {
  const auto takeAll = [&] {
    int taken = 0;
    while (code("supply.take") == 0) ++taken;
    return taken;
  };
  EXPECT_EQ(takeAll(), mostSupplies);
  EXPECT_EQ(client.request("test.diamonds")["diamonds"].integer(),
            1000 - (mostSupplies - freeSupplies) * forcedSupplyPrice);
  EXPECT_EQ(code("supply.take"), codeOf(noSuppliesLeft));
  waitFor(supplyHour);
  setUp(30);
  EXPECT_EQ(code("supply.take"), 0);
}

TEST_F(DailyRoutine, WhoTapsOnIsAskedBeforeWhatWasFreeCostsDiamonds) {
  const auto tap = [&] { return code("supply.take", R"("asks":true)"); };
  for (int i = 0; i < freeSupplies; ++i) EXPECT_EQ(tap(), 0);
  for (int i = 0; i < 2; ++i) EXPECT_EQ(tap(), codeOf(asksFirst));
  EXPECT_EQ(client.request("test.diamonds")["diamonds"].integer(), 1000);
  EXPECT_EQ(code("supply.take"), 0);  // agreed to
  EXPECT_EQ(tap(), 0);
  EXPECT_EQ(client.request("test.diamonds")["diamonds"].integer(), 1000 - 2 * forcedSupplyPrice);
}

TEST_F(DailyRoutine, MealsAreServedInTheirHoursAndPotsKeep) {
  waitFor(11);
  EXPECT_EQ(code("pot.eat"), codeOf(kitchenClosed));
  waitFor(12);
  EXPECT_EQ(code("pot.open"), codeOf(noPotLeft));
  EXPECT_EQ(code("pot.eat"), 0);
  EXPECT_EQ(code("pot.eat"), codeOf(potsWait));
  waitFor(17);
  EXPECT_EQ(code("pot.open"), 0);  // of the meal before
  EXPECT_EQ(code("pot.eat"), 0);
  EXPECT_EQ(code("pot.open"), 0);
  EXPECT_EQ(code("pot.eat"), codeOf(mealEaten));
  waitFor(23);
  EXPECT_EQ(code("pot.eat"), codeOf(kitchenClosed));
}

TEST_F(DailyRoutine, SignInsCountThroughTheMonth) {
  for (int day = 1; day <= 40; ++day) {
    const Json answer = client.request("sign.sign");
    EXPECT_EQ(client.code(answer), 0) << day;
    EXPECT_EQ(answer["awards"].size(), 1) << day;
    EXPECT_EQ(code("sign.sign"), codeOf(signedInAlready));
    waitFor(0);
  }
}

TEST_F(DailyRoutine, QuizAsksFiveQuestionsInTheirOrder) {
  EXPECT_EQ(code("quiz.answer", R"("question":1,"answer":1)"), codeOf(notThisQuestion));
  const Json begun = client.request("quiz.begin");
  const auto questions = read<std::vector<int>>(begun["changes"]["quiz"]["questions"]);
  ASSERT_EQ(questions.size(), questionsPerDay);
  for (const int id : questions) {
    const auto& question = shippedTables().of<QuizQuestion>().at(id);
    EXPECT_LE(question.level, 30) << "of a feature that isn't open yet";
    const Json answer =
        client.request("quiz.answer", "\"question\":" + std::to_string(id) +
                                          ",\"answer\":" + std::to_string(question.correct));
    EXPECT_EQ(read<AwardList>(answer["awards"]).front().num, silverOfAnswer(30));
    EXPECT_EQ(code("quiz.answer", "\"question\":" + std::to_string(id) + ",\"answer\":1"),
              codeOf(notThisQuestion));
  }
}

TEST_F(DailyRoutine, MissionsTakeTheirTime) {
  int mission = 0;
  for (int id = 1; id <= 10 && !mission; ++id) {
    if (code("offer_reward.accept", "\"mission\":" + std::to_string(id)) == 0) mission = id;
  }
  ASSERT_NE(mission, 0);
  const auto& row = shippedTables().of<Mission>().at(mission);
  EXPECT_EQ(code("offer_reward.accept", "\"mission\":" + std::to_string(mission)),
            codeOf(missionRuns));
  test.now += row.length - 1;
  EXPECT_EQ(code("offer_reward.claim"), codeOf(noMissionDone));
  test.now += 1;
  const Json answer = client.request("offer_reward.claim");
  EXPECT_EQ(read<AwardList>(answer["awards"]).front().num, row.diamonds);
  EXPECT_EQ(answer["exploits"].integer(), row.exploits);
  EXPECT_EQ(code("offer_reward.claim"), codeOf(noMissionDone));
}

TEST_F(DailyRoutine, ShotsAreForThoseWhoMayTrain) {
  const int opens = unlockOf(shippedTables(), "gunner_train").level;
  setUp(opens - 1);
  EXPECT_EQ(code("gunner_train.fire"), codeOf(tooYoungForTheRange));
  setUp(opens);
  int shots = 0;
  while (code("gunner_train.fire") == 0) ++shots;
  EXPECT_EQ(shots, mostShots);
}

}  // namespace
