#include "rules/campaign/Campaign.h"

#include <gmock/gmock.h>

#include "TestServer.h"
#include "rules/Holdings.h"
#include "server/Request.h"

namespace {

// Six tanks that win every battle, and energy for all of them.
const Feature help{{"test.arm",
                    [](Request& request) -> Outcome {
                      auto& garage = request.player().edit<Garage>();
                      for (int slot = 0; slot < 6; ++slot) {
                        const TankId tank{47 + slot};
                        garage.tanks[tank] = {.level = 100'000};
                        garage.formation[slot] = tank;
                      }
                      request.player().edit<Commander>().energy = 100'000;
                      return done;
                    }},
                   // One small tank against the middle of the campaign.
                   {"test.disarm", [](Request& request) -> Outcome {
                      auto& garage = request.player().edit<Garage>();
                      garage.formation = {TankId{47}};
                      garage.tanks[TankId{47}].level = 1;
                      request.player().edit<CampaignProgress>().cleared = CheckpointId{499};
                      return done;
                    }}};

struct Campaign : testing::Test {
  Campaign() {
    client.play();
    client.request("test.arm");
  }

  int fight(int checkpoint) {
    return client.code(
        client.request("campaign.fight", "\"checkpoint\":" + std::to_string(checkpoint)));
  }
  Json sweep(int checkpoint, int rounds) {
    return client.request("campaign.sweep", "\"checkpoint\":" + std::to_string(checkpoint) +
                                                ",\"rounds\":" + std::to_string(rounds));
  }
  int claim(const char* what, int id) {
    return client.code(client.request("award.claim", "\"ladder\":\"" + std::string(what) +
                                                         "_award\",\"row\":" + std::to_string(id)));
  }

  TestServer test;
  TestClient client{test};
};

TEST_F(Campaign, CanBePlayedToItsEnd) {
  const Tables& tables = shippedTables();
  int checkpoint = 0;
  for (const Chapter& chapter : tables.of<Chapter>()) {
    for (const Scene& scene : scenesOf(tables, chapter.id)) {
      const int id = static_cast<int>(scene.id);
      EXPECT_EQ(claim("scene", id), codeOf(awardNotEarned));
      for (size_t i = 0; i < checkpointsOf(tables, scene.id).size(); ++i) {
        ASSERT_EQ(fight(++checkpoint), 0) << "checkpoint " << checkpoint;
      }
      EXPECT_EQ(claim("scene", id), 0);
      EXPECT_EQ(claim("scene", id), codeOf(awardClaimed));
    }
    const int id = static_cast<int>(chapter.id);
    EXPECT_EQ(claim("chapter", id), 0);
    EXPECT_EQ(claim("chapter", id), codeOf(awardClaimed));
  }
  EXPECT_EQ(checkpoint, 964);
  EXPECT_EQ(fight(965), codeOf(notUnderstood));
}

TEST_F(Campaign, IsFoughtInOrder) {
  EXPECT_EQ(fight(2), codeOf(checkpointClosed));
  EXPECT_EQ(TestClient::code(sweep(1, 1)), codeOf(notYetCleared));
  EXPECT_EQ(fight(1), 0);
  EXPECT_EQ(fight(3), codeOf(checkpointClosed));
  EXPECT_EQ(fight(2), 0);
}

TEST_F(Campaign, NotesWithWhichPowerItWasLost) {
  const auto lostWith = [&] {
    const Json answer = client.request("campaign.fight", R"("checkpoint":500)");
    return answer["changes"]["campaign"]["lostWith"].integer();
  };
  client.request("test.disarm");
  EXPECT_GT(lostWith(), 0);
  client.request("test.arm");
  EXPECT_EQ(lostWith(), 0);
}

TEST_F(Campaign, GivesTheFirstVictorysAwardsOnce) {
  const auto gained = [&] {
    const Json answer = client.request("campaign.fight", R"("checkpoint":1)");
    int64_t sum = answer["exp"].integer();
    answer["awards"].each([&](auto&, const Json& award) { sum += award["num"].integer(); });
    return sum;
  };
  EXPECT_EQ(gained(), 6161);  // silver, and a piece of equipment
  EXPECT_EQ(gained(), 511);
}

TEST_F(Campaign, CountsVictoriesOverTheEliteByDay) {
  for (int checkpoint = 1; checkpoint <= 5; ++checkpoint) ASSERT_EQ(fight(checkpoint), 0);
  EXPECT_EQ(TestClient::code(sweep(5, 5)), codeOf(noWinsLeft));  // two of the three are left
  for (int i = 0; i < 2; ++i) EXPECT_EQ(sweep(5, 1)["rounds"].size(), 1);
  EXPECT_EQ(fight(5), codeOf(noWinsLeft));
  const Json one = sweep(4, 1)["changes"]["commander"], ten = sweep(4, 10)["changes"]["commander"],
             last = sweep(4, 1)["changes"]["commander"];
  for (const char* what : {"energy", "exp"}) {
    EXPECT_EQ(ten[what].integer() - one[what].integer(),
              10 * (last[what].integer() - ten[what].integer()))
        << what;
  }
  test.now += days(1);
  for (int i = 0; i < 3; ++i) EXPECT_EQ(fight(5), 0);
}

TEST_F(Campaign, ShowsOthersHowACheckpointWasWon) {
  fight(1);
  test.now += days(31);
  TestClient other(test, std::string(32, 'o'));
  other.request("account.create_guest", R"("token":")" + std::string(32, 'u') + '"');
  other.request("district.enter", R"("district":1)");
  other.request("role.create", R"("head":1,"name":"新兵")");
  const Json known = other.request("campaign.walkthroughs", R"("checkpoint":1)")["walkthroughs"];
  ASSERT_EQ(known.size(), 1);
  known.each([&](auto&, const Json& walkthrough) {
    EXPECT_EQ(walkthrough["name"].text(), "指挥官");
    const Json shown =
        other.request("fight.watch", "\"fight\":" + std::to_string(walkthrough["fight"].integer()));
    EXPECT_EQ(shown["fight"]["place"].text(), "1-1");
  });
  // Nobody has won this one: the training unit has.
  EXPECT_EQ(other.request("campaign.walkthroughs", R"("checkpoint":964)")["walkthroughs"].size(),
            1);
}

}  // namespace
