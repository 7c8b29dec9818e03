#include "rules/garage/Advancement.h"
#include "rules/garage/Embattle.h"

#include <gmock/gmock.h>

#include "TestServer.h"
#include "rules/Commander.h"
#include "rules/Holdings.h"
#include "rules/Unlocks.h"
#include "server/Request.h"

namespace {

// A commander with two tanks, rich enough to advance one.
const Feature setUp{
    {"test.garage", [](Request& request) -> Outcome {
       request.player().edit<Commander>().level = 30;
       request.grant({{1, AwardType::Tank, 24}, {1, AwardType::Tank, 25}});
       request.grant({{600'000, AwardType::Silver, 0}, {2500, AwardType::AdvanceMaterial, 0}});
       request.player().edit<Garage>().tanks.at(TankId{24}).level = 35;
       return done;
     }}};

TEST(Garage, TakesOnlyWholeFormationsOfOwnTanks) {
  TestServer test;
  TestClient client(test);
  client.play();
  EXPECT_EQ(client.request("test.garage")["changes"]["garage"]["formation"].dump(),
            "[24,25,0,0,0,0]")
      << "new tanks take free places";

  const std::pair<const char*, int> cases[] = {
      {"[0,0,25,0,0,24]", 0},
      {"[25,0,25,0,0,0]", codeOf(tankPlacedTwice)},
      {"[24,26,0,0,0,0]", codeOf(tankNotOwned)},
      {"[0,0,0,0,0,0]", codeOf(formationEmpty)},
      {"[24]", codeOf(notUnderstood)},
  };
  for (const auto& [tanks, code] : cases) {
    EXPECT_EQ(
        TestClient::code(client.request("garage.embattle", R"("tanks":)" + std::string(tanks))),
        code)
        << tanks;
  }
}

TEST(Garage, AdvancesATankForItsPrice) {
  TestServer test;
  TestClient client(test);
  client.play();
  EXPECT_EQ(TestClient::code(client.request("tank.advance", R"("tank":24)")),
            codeOf(featureClosed));
  client.request("test.garage");
  EXPECT_EQ(TestClient::code(client.request("tank.advance", R"("tank":25)")),
            codeOf(tankLevelTooLow));
  const Json advanced = client.request("tank.advance", R"("tank":24)");
  EXPECT_EQ(advanced["changes"]["garage"]["tanks"]["24"]["advance"].integer(), 1);
  EXPECT_EQ(advanced["changes"]["commander"]["resources"]["20"].integer(), 0);
  EXPECT_EQ(TestClient::code(client.request("tank.advance", R"("tank":24)")),
            codeOf(tankLevelTooLow));
}

}  // namespace
