// The server is killed in the midst of its work, hundreds of times. tools/kill-server runs this; it
// takes too long for every run of the tests.
#include <spawn.h>
#include <sys/wait.h>
#include <csignal>
#include <random>

#include <thread>

#include "TestCertificate.h"
#include "server/NetworkDoor.h"
#include "server/Request.h"
#include "service/RemoteDoor.h"
#include "service/Requests.h"
#include "tests/server/TestServer.h"

extern char** environ;

namespace {

constexpr int kills = 300;
constexpr uint16_t port = 18443;

struct Counter {
  static constexpr const char* section = "killedCounter";
  int64_t value = 0;
  void fields(auto& f) { f("value", value); }
};

// Some of what requests write waits for nobody, some must be there at once: both in turns.
const Feature counting{{"killed.count", [](Request& request) -> Outcome {
                          auto& counter = request.player().edit<Counter>();
                          request.answer("count", ++counter.value);
                          if (counter.value % 3 == 0) request.keepFight(counter);
                          return done;
                        }}};

std::string setting(const char* name) {
  const char* value = std::getenv(name);
  return value ? value : "";
}

// Is started as a process of its own.
TEST(Killed, DISABLED_Serve) {
  if (setting("STORAGE").empty()) GTEST_SKIP();
  GameServer server(shippedTables(),
                    {.storage = setting("STORAGE"), .clock = [] { return TestServer::firstTime; },
                     .forMany = true});
  NetworkDoor(server, {.port = port, .certificate = setting("CERTIFICATE"), .key = setting("KEY")})
      .run();
}

pid_t startServer() {
  std::string arguments[] = {"/proc/self/exe", "--gtest_also_run_disabled_tests", "--gtest_brief=1",
                             "--gtest_filter=Killed.DISABLED_Serve"};
  char* words[] = {arguments[0].data(), arguments[1].data(), arguments[2].data(),
                   arguments[3].data(), nullptr};
  pid_t server = 0;
  if (posix_spawn(&server, words[0], nullptr, nullptr, words, environ) != 0) {
    throw std::runtime_error("the server doesn't start");
  }
  return server;
}

TEST(Killed, DISABLED_LosesNothingAndDoesNothingTwice) {
  const TestFolder folder;
  const TestCertificate certificate;
  setenv("STORAGE", (folder / "game.sqlite").c_str(), 1);
  setenv("CERTIFICATE", certificate.certificate().c_str(), 1);
  setenv("KEY", certificate.key().c_str(), 1);

  Requests requests(
      openRemoteDoor({.host = "localhost", .port = port, .authority = certificate.certificate()}),
      [] { return Time{0}; });
  requests.tell("account.create_guest", {{"token", std::string(32, 't')}});
  requests.tell("district.enter", {{"district", 1}});
  requests.tell("role.create", {{"name", "指挥官"}, {"head", 3}});

  std::mt19937 random(1);
  int64_t answered = 0;
  PendingReply count;
  for (int kill = 0; kill <= kills; ++kill) {
    const pid_t server = startServer();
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
    ::kill(server, SIGKILL);
    waitpid(server, nullptr, 0);
    ASSERT_GT(answered, before);
  }
  std::cout << answered << " requests answered over " << kills << " kills\n";
}

}  // namespace
