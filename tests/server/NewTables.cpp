// What players have, after an update of the tables.
#include <memory>

#include "TestServer.h"
#include "rules/Recharge.h"
#include "rules/contest/CrossServer.h"
#include "rules/daily/Tasks.h"

namespace {

struct NewTables : testing::Test {
  NewTables() { client->play(); }

  // Starts the server with a newer table, and lets the player come back.
  void update(const std::string& table, const std::string& row, const std::string& text,
              const std::string& other) {
    const int64_t lastId = client->lastId;
    client.reset();
    test.update(table, row, text, other);
    client = std::make_unique<TestClient>(test);
    client->lastId = lastId;
    client->request("district.enter", R"("district":1)");
  }

  TestServer test;
  std::unique_ptr<TestClient> client = std::make_unique<TestClient>(test);
};

TEST_F(NewTables, ReplaceAnExampleThatCannotBeWatchedAnyMore) {
  const auto example = [&] {
    const Json all = client->request("campaign.walkthroughs", R"("checkpoint":1)")["walkthroughs"];
    EXPECT_EQ(all.size(), 1);
    int64_t fight = 0;
    all.each([&](auto&, const Json& one) { fight = one["fight"].integer(); });
    return fight;
  };
  const int64_t first = example();
  EXPECT_EQ(example(), first);
  update("market", "296", "\"coin\": 8", "\"coin\": 9");
  EXPECT_NE(example(), first);
}

TEST_F(NewTables, MayKeepATaskFromBeingDrawn) {
  const auto tasks = [&] { return client->player.get<TaskState>().random; };
  EXPECT_EQ(tasks(), (std::set{3, 10}));  // all that a newcomer may get
  update("random_task", "3", "\"weight\": 100", "\"weight\": 0");
  test.now += days(1);
  client->request("state.refresh");
  EXPECT_EQ(tasks(), std::set{10});
}

TEST_F(NewTables, TakeNoExperienceAway) {
  client->request("test.exp", R"("count":1000000000)");  // up to a full bar at the highest level
  update("level", "166", "1459402", "1400000");
  EXPECT_EQ(client->request("supply.take")["exp"].integer(), 0);
}

TEST_F(NewTables, MayLackAPackThatWasGivenToAll) {
  client->request("test.exp", R"("count":10000000)");
  for (const std::string pack : {"35", "36"}) {
    client->request("test.gift", R"("num":1,"type":14,"what":)" + pack);
    ASSERT_EQ(TestClient::code(client->request("item.use", R"("count":1,"item":)" + pack)), 0);
  }
  update("intershop", "35", "\"35\"", "\"34\"");
  EXPECT_EQ(client->player.get<CrossServer>().welfareWaiting, 1);
  EXPECT_EQ(TestClient::code(client->request("cross.claim_welfare")), 0);
}

TEST_F(NewTables, MayLackWhatHasBeenOrdered) {
  const Json order = client->request("recharge.order", R"("product":"yk25")");
  update("payment/payment_ostrel", "yk25", "\"yk25\"", "\"yk26\"");
  const std::string receipt = "\"receipt\":\"" + std::string(order["order"].text()) + '"';
  EXPECT_EQ(TestClient::code(client->request("recharge.confirm", receipt)), codeOf(orderUnknown));
}

}  // namespace
