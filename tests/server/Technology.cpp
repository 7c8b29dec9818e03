#include "rules/garage/Technology.h"

#include <gmock/gmock.h>

#include "TestServer.h"
#include "rules/Commander.h"
#include "rules/Expense.h"
#include "rules/Unlocks.h"
#include "rules/garage/Armament.h"
#include "server/Request.h"

namespace {

const Feature setUp{{"test.technology", [](Request& request) -> Outcome {
                       request.player().edit<Commander>().level = request.arg<int>("level");
                       request.grant({{request.arg<int64_t>("books"), AwardType::TechBook, 0}});
                       return done;
                     }}};
const Feature almost{{"test.armed", [](Request& request) -> Outcome {
                        auto& state = request.player().edit<Armaments>().kinds[0];
                        state.values = levelOf(request.tables(), ArmamentKind::Force, 1).cap;
                        --state.values[0];
                        return done;
                      }}};

class TechnologyRequests : public testing::Test {
 protected:
  TechnologyRequests() { client_.play(); }

  void become(int level, int64_t books) {
    client_.request("test.technology",
                    R"("level":)" + std::to_string(level) + R"(,"books":)" + std::to_string(books));
  }
  int ask(const std::string& what, const std::string& arguments) {
    answer_ = client_.request(what, arguments);
    return TestClient::code(answer_);
  }

  TestServer test_;
  TestClient client_{test_};
  Json answer_;
};

TEST_F(TechnologyRequests, ResearchSpendsBooksUpToTheCommandersCap) {
  const std::string first = R"("technology":1)";
  EXPECT_EQ(ask("technology.activate", first), int(featureClosed));
  become(15, 1000);
  EXPECT_EQ(ask("technology.research", first), int(technologyInactive));
  EXPECT_EQ(ask("technology.activate", first), 0);
  EXPECT_EQ(ask("technology.activate", first), int(technologyActive));
  int64_t spent = 0;
  for (int level = 1; level < technologyLevelCap(15); ++level) {
    spent += researchSteps(level) * researchBooks(level);
    for (int step = 0; step < researchSteps(level); ++step) {
      ASSERT_EQ(ask("technology.research", first), 0) << level;
    }
  }
  EXPECT_EQ(answer_["changes"]["technology"]["technologies"]["1"]["level"].integer(), 25);
  EXPECT_EQ(answer_["changes"]["commander"]["resources"]["5"].integer(), 1000 - spent);
  EXPECT_EQ(ask("technology.research", first), int(technologyAtCap));
  EXPECT_EQ(ask("technology.research", R"("technology":99)"), int(notUnderstood));
}

TEST_F(TechnologyRequests, ArmingIsPaidWholeAndCountsOnceReplaced) {
  const std::string once = R"("kind":1,"mode":1,"count":1)";
  become(89, 1999);
  EXPECT_EQ(ask("armament.arm", once), int(featureClosed));
  become(90, 0);
  EXPECT_EQ(ask("armament.arm", R"("kind":1,"mode":2,"count":1)"), int(shortOf(AwardType::Silver)));
  EXPECT_EQ(ask("armament.arm", R"("kind":1,"mode":1,"count":3)"), int(notUnderstood));
  EXPECT_EQ(ask("armament.arm", R"("kind":3,"mode":1,"count":1)"), int(notUnderstood));
  EXPECT_EQ(ask("armament.replace", R"("kind":1)"), int(nothingToReplace));

  EXPECT_EQ(ask("armament.arm", once), 0);
  EXPECT_EQ(answer_["changes"]["commander"]["resources"]["5"].integer(), 999);
  EXPECT_EQ(ask("armament.arm", once), int(shortOf(AwardType::TechBook))) << "one book is missing";
  EXPECT_EQ(ask("armament.replace", R"("kind":1)"), 0);
  Armaments armaments;
  Fields::read(answer_["changes"]["armament"], armaments);
  EXPECT_GT(armaments.kinds[0].values[0], 0);
  EXPECT_EQ(ask("armament.place", R"("slot":7)"), int(notUnderstood));
}

TEST_F(TechnologyRequests, ArmingsAreAgreedToBeforeChanceTellsHowManyItTakes) {
  become(90, 10'000);
  ask("test.armed", "");
  const std::string ten = R"("kind":1,"mode":1,"count":10)";
  EXPECT_EQ(ask("armament.arm", ten + R"(,"asks":true)"), int(asksFirst));
  AwardList price;
  Fields::read(answer_["price"], price);
  EXPECT_EQ(price, (AwardList{{10'000, AwardType::TechBook, 0}}));
  EXPECT_EQ(ask("armament.arm", ten), 0);
  EXPECT_LT(answer_["count"].integer(), 10) << "this seed has to reach the cap";
  EXPECT_GT(answer_["changes"]["commander"]["resources"]["5"].integer(), 0);
}

}  // namespace
