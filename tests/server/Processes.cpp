// Servers that share a storage, each with districts of its own.
#include <gmock/gmock.h>

#include <atomic>
#include <thread>

#include "TestServer.h"
#include "rules/Account.h"
#include "rules/Commander.h"
#include "server/Password.h"
#include "server/Ranking.h"

namespace {

const Ranking contest{{.name = "test.contest", .closing = Closing::Never, .allDistricts = true}};

const Feature help{{"test.compete",
                    [](Request& request) -> Outcome {
                      request.player().edit<Commander>().level += 10;
                      contest.add(request, request.playerId(), request.arg<int64_t>("score"));
                      return done;
                    }},
                   {"test.meddle", [](Request& request) -> Outcome {
                      request.player(request.arg<PlayerId>("player")).edit<Commander>().level = 1;
                      return done;
                    }}};

std::atomic<bool> lingers = false;
const Upkeep lingering{[](Request& request) {
  if (!lingers) return;
  request.storage().changed();  // waits for what was written so far
  lingers = false;
  std::this_thread::sleep_for(std::chrono::milliseconds(200));
}};

struct Processes : testing::Test {
  const std::string storage = TestPostgres::shared().newDatabase();
  TestServer first{storage, {1, 2}, "one:1"}, second{storage, {3, 4}, "two:2"};
  TestClient one{first, std::string(32, '1')}, other{second, std::string(32, '2')};

  static std::string ranking(TestClient& client) {
    std::string text;
    const Json answer = client.request("ranking.list", R"("name":"test.contest")");
    std::vector<RankRow> rows;
    Fields::read(answer["rows"], rows);
    for (const RankRow& row : rows) {
      text += row.name + ' ' + std::to_string(row.level) + ' ' + std::to_string(row.score) + ", ";
    }
    return text;
  }
};

TEST_F(Processes, SeeWhatOthersDoAtOnceAndDoNotMeddle) {
  one.play("甲甲", 1);
  const int64_t stranger = other.play("乙乙", 3)["state"]["commander"]["id"].integer();
  one.request("test.compete", R"("score":5)");
  other.request("test.compete", R"("score":7)");
  EXPECT_EQ(ranking(one), "乙乙 11 7, 甲甲 11 5, ");
  EXPECT_EQ(ranking(other), ranking(one));
  other.request("test.compete", R"("score":1)");
  EXPECT_EQ(ranking(one), "乙乙 21 8, 甲甲 11 5, ");
  EXPECT_EQ(TestClient::code(one.request("test.meddle", "\"player\":" + std::to_string(stranger))),
            codeOf(serverFault));
  EXPECT_EQ(ranking(one), "乙乙 21 8, 甲甲 11 5, ");
}

TEST_F(Processes, SendASessionOn) {
  one.play("甲甲", 1);
  const auto enter = [&](int district) {
    return one.request("district.enter", "\"district\":" + std::to_string(district));
  };
  EXPECT_EQ(enter(3)["address"].text(), "two:2");
  EXPECT_EQ(TestClient::code(one.request("role.create", R"("head":2,"name":"丙丙")")),
            codeOf(unknownDistrict));
  TestClient moved(second, std::string(32, '1'));
  moved.lastId = one.lastId;
  EXPECT_EQ(TestClient::code(moved.request("district.enter", R"("district":3)")), 0);
  EXPECT_EQ(TestClient::code(moved.request("role.create", R"("head":2,"name":"丙丙")")), 0);

  // A client that reconnects to the first server is redirected, if there is another server.
  const std::string open = R"({"id":0,"do":"session.open","key":")" + std::string(32, '1') + "\"}";
  EXPECT_EQ(one.sendText(open)["address"].text(), "two:2");
  second.server.reset();
  while (one.sendText(open)["address"].exists()) std::this_thread::yield();
  EXPECT_EQ(TestClient::code(one.sendText(open)), codeOf(unknownDistrict));
}

// A login drops sessions that are too many, a role that is entered leaves its other devices: both
// may mean the same two.
TEST_F(Processes, DoNotWaitForEachOtherOverAnAccount) {
  other.play("乙乙", 3);
  const auto resume = [](TestClient& device) {
    const std::string token = std::string(32, 't') + "乙乙";
    return TestClient::code(device.request("account.resume", "\"token\":\"" + token + '"'));
  };
  const auto enter = [](TestClient& device) {
    return TestClient::code(device.request("district.enter", R"("district":3)"));
  };
  for (int i = 0; i < 10; ++i) {
    TestClient device(second, std::string(32, 'a') + std::to_string(i));
    ASSERT_EQ(resume(device), 0);
  }
  std::vector<std::string> last;  // by their hashes: these sessions are dropped first
  for (int i = 0; last.size() < 2; ++i) {
    const std::string key = std::string(32, 'k') + std::to_string(i);
    if (hashToken(key) > "fe") last.push_back(key);
  }
  TestClient plays(second, last[0]), comes(second, last[1]);
  ASSERT_EQ(resume(plays) + enter(plays) + resume(comes), 0);
  ASSERT_EQ(TestClient::code(plays.request("test.compete", R"("score":1)")), 0);

  lingers = true;
  std::thread beside([&] { EXPECT_EQ(enter(comes), 0); });
  while (lingers) std::this_thread::yield();
  TestClient logsIn(first, std::string(32, 'b'));
  EXPECT_EQ(resume(logsIn), 0);
  beside.join();
}

TEST_F(Processes, ShareNeitherADistrictNorAnAddress) {
  const auto refusal = [&](int district, const char* address) -> std::string {
    try {
      TestServer third(storage, {district}, address);
      return "";
    } catch (const StorageError& error) {
      return error.what();
    }
  };
  EXPECT_EQ(refusal(2, "three:3"), "district 2 is played by another server");
  EXPECT_EQ(refusal(5, "two:2"), "two:2 is the address of another server");
}

}  // namespace
