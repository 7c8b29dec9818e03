#include "rules/campaign/Guide.h"

#include "TestServer.h"
#include "rules/campaign/Campaign.h"
#include "server/Request.h"

namespace {

const Feature help{{"test.know_scene", [](Request& request) -> Outcome {
                      request.player().edit<CampaignProgress>().cleared = CheckpointId{5};
                      return done;
                    }}};

TEST(Guide, IsFinishedStepByStepAndPaysEachOnce) {
  TestServer test;
  TestClient client(test);
  client.play();
  const auto finish = [&](int step) {
    return client.request("guide.finish_step", "\"step\":" + std::to_string(step));
  };
  EXPECT_EQ(finish(2)["code"].integer(), int(notThisGuideStep));
  for (int step = 0; step <= 17; ++step) {
    const Json answer = finish(step);
    EXPECT_EQ(answer["code"].integer(), 0) << step;
    const bool pays = step == 2 || step == 3;
    EXPECT_EQ(answer["awards"].exists() ? answer["awards"].size() : 0, pays ? 3 : 0) << step;
    EXPECT_EQ(finish(step)["code"].integer(), int(notThisGuideStep)) << step;
  }
  EXPECT_EQ(finish(Guide::finished)["code"].integer(), int(notThisGuideStep));
}

// Players from before the guide have come through its scene without it.
TEST(Guide, EndsForAPlayerWhoKnowsTheWay) {
  TestServer test;
  TestClient client(test);
  client.play();
  const auto finish = [&](int step) {
    return client.request("guide.finish_step", "\"step\":" + std::to_string(step));
  };
  client.request("test.know_scene");
  for (int step = 0; step < 2; ++step) finish(step);
  EXPECT_EQ(finish(2)["awards"].size(), 6);  // also what the next step pays
  EXPECT_EQ(finish(3)["code"].integer(), int(notThisGuideStep));
}

}  // namespace
