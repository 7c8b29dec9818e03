// The server is killed in the midst of its work, hundreds of times. tools/kill-server runs this; it
// takes too long for every run of the tests.
#include <chrono>
#include <iostream>
#include <random>

#include "ServerProcess.h"
#include "rules/battle/FightRecord.h"
#include "server/Request.h"
#include "service/Requests.h"
#include "tests/server/TestPostgres.h"
#include "tests/server/TestServer.h"

namespace {

constexpr int kills = 300;

struct KilledCounter {
  static constexpr const char* section = "killedCounter";
  int64_t value = 0;
  void fields(auto& f) { f("value", value); }
};

// Some writes may be applied after the request has committed, some must be durable at once: both in
// turns.
const Feature counting{{"killed.count", [](Request& request) -> Outcome {
                          auto& counter = request.player().edit<KilledCounter>();
                          request.answer("count", ++counter.value);
                          if (counter.value % 3 == 0) {
                            request.keepFight(FightRecord{.winner = Side::Attacker});
                          }
                          if (counter.value % 7 == 0) {
                            request.storage().find("SELECT count(*) FROM change", {});
                          }
                          return done;
                        }}};

class Killed : public testing::TestWithParam<std::string> {};

TEST_P(Killed, DISABLED_LosesNothingAndDoesNothingTwice) {
  const TestFolder folder;
  const TestCertificate certificate;
  ServerProcess server(certificate, GetParam() == "Postgres" ? TestPostgres::shared().newDatabase()
                                                             : (folder / "game.sqlite").string());
  Requests requests(server.connect(), [] { return Time{0}; });
  requests.tell("account.create_guest", {{"token", std::string(32, 't')}});
  requests.tell("district.enter", {{"district", 1}});
  requests.tell("role.create", {{"name", "指挥官"}, {"head", 3}});

  std::mt19937 random(1);
  int64_t answered = 0;
  PendingReply count;
  for (int kill = 0; kill <= kills; ++kill) {
    // Once it answers, it has a few milliseconds.
    const int64_t before = answered;
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    const auto life = std::chrono::microseconds(random() % 60000);
    while (std::chrono::steady_clock::now() < end) {
      if (!requests.pending()) {
        count = requests.send("killed.count", {}, [&](const Reply& reply) {
          ASSERT_EQ(reply.get<int64_t>("count"), answered + 1);
          if (answered++ == before) end = std::chrono::steady_clock::now() + life;
        });
      }
      requests.poll();
    }
    server.kill();
    ASSERT_GT(answered, before);
    server.start();
  }
  std::cout << answered << " requests answered over " << kills << " kills\n";
}

INSTANTIATE_TEST_SUITE_P(Engines, Killed, testing::Values("Sqlite", "Postgres"),
                         [](auto& info) { return info.param; });

}  // namespace
