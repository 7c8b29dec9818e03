#include "rules/modes/WorldBoss.h"

#include <gtest/gtest.h>

#include "TestServer.h"
#include "rules/Holdings.h"
#include "rules/Mail.h"
#include "rules/battle/FightRecord.h"
#include "server/Request.h"

namespace {

const Feature help{{"test.boss",
                    [](Request& request) -> Outcome {
                      request.player().edit<Commander>().level = 50;
                      request.player().edit<Commander>().resources[AwardType::Diamond] = 100;
                      auto& garage = request.player().edit<Garage>();
                      garage.tanks[TankId{47}] = {.level = 90};
                      garage.formation = {TankId{47}};
                      return done;
                    }},
                   {"test.boss_mails", [](Request& request) -> Outcome {
                      request.answer("mails", request.player().get<Mailbox>());
                      return done;
                    }}};

struct WorldBossTest : testing::Test {
  void SetUp() override {
    client.play();
    client.request("test.boss");
  }
  int64_t own() {
    return client.request("ranking.list", R"("name":"world_boss")")["own"]["score"].integer();
  }
  static constexpr Time noon = startOfDay(20'000) + hours(12);
  TestServer test;
  std::optional<TestClient> connection{std::in_place, test};
  TestClient& client = *connection;
};

TEST_F(WorldBossTest, DamageOfTheDayAddsUpWhileItIsAwake) {
  test.now = noon - 1;
  EXPECT_EQ(TestClient::code(client.request("world_boss.fight")), codeOf(bossSleepsNow));
  test.now = noon;
  int64_t sum = 0;
  for (int fight = 0; fight < bossTerms.free; ++fight) {
    const int64_t damage = client.request("world_boss.fight")["damage"].integer();
    EXPECT_GT(damage, 0);
    sum += damage;
    EXPECT_EQ(own(), sum);
  }
  EXPECT_EQ(TestClient::code(client.request("world_boss.fight")), codeOf(noAttemptLeft));
  test.now = noon + hours(10);
  EXPECT_EQ(TestClient::code(client.request("world_boss.fight")), codeOf(bossSleepsNow));
  EXPECT_EQ(TestClient::code(client.request("world_boss.buy_attempt")), codeOf(bossSleepsNow));
  connection.reset();
  test.restart();  // the day's awards are paid by the server that ends it
  TestClient later(test);
  later.lastId = 100;
  Mailbox box;
  Fields::read(later.request("test.boss_mails")["mails"], box);
  int awards = 0;
  for (const auto& [id, mail] : box.mails) awards += mail.body == 6041;
  EXPECT_EQ(awards, 1);
  test.now = noon + days(1);
  EXPECT_EQ(TestClient::code(later.request("world_boss.fight")), 0);
}

TEST_F(WorldBossTest, NoBoostIsSoldAfterTheLastAttempt) {
  test.now = noon;
  for (int fight = 0; fight < bossTerms.free; ++fight) {
    EXPECT_EQ(TestClient::code(client.request("world_boss.fight")), 0);
  }
  EXPECT_EQ(TestClient::code(client.request("world_boss.boost")), codeOf(noAttemptLeft));
}

TEST_F(WorldBossTest, BoostsAddUpAndEnd) {
  test.now = noon;
  for (int boost = 0; boost < mostBossBoosts; ++boost) {
    EXPECT_EQ(TestClient::code(client.request("world_boss.boost")), 0);
  }
  EXPECT_EQ(TestClient::code(client.request("world_boss.boost")), codeOf(bossBoostsComplete));
  FightRecord record;
  Fields::read(client.request("world_boss.fight")["fight"], record);
  test.now += days(1);
  FightRecord next;
  Fields::read(client.request("world_boss.fight")["fight"], next);
  const auto attack = [](const FightRecord& fight) {
    return fight.attacker.formation[0]->attributes[AttributeType::Attack];
  };
  EXPECT_EQ(attack(record), attack(next) * 150 / 100);
}

}  // namespace
