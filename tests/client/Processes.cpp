// Several servers share a database, and each plays districts of its own.
#include <gmock/gmock.h>

#include <iterator>
#include <sstream>
#include <thread>

#include "ServerProcess.h"
#include "server/network/NetworkDoor.h"
#include "service/LoginService.h"
#include "tests/server/TestPostgres.h"
#include "tests/server/TestServer.h"

namespace {

// What a ServerProcess is.
TEST(ServerProcess, DISABLED_Serve) {
  const auto setting = [](const char* name) {
    const char* value = std::getenv(name);
    return std::string(value ? value : "");
  };
  if (setting("SERVER_STORAGE").empty()) GTEST_SKIP();
  std::istringstream districts(setting("SERVER_DISTRICTS"));
  GameServer server(shippedTables(), {.storage = setting("SERVER_STORAGE"),
                                      .clock = [] { return TestServer::firstTime; },
                                      .districts = {std::istream_iterator<int>(districts), {}},
                                      .address = "localhost:" + setting("SERVER_PORT"),
                                      .forMany = true});
  NetworkDoor(server, {.port = static_cast<uint16_t>(std::stoi(setting("SERVER_PORT"))),
                       .certificate = setting("SERVER_CERTIFICATE"),
                       .key = setting("SERVER_KEY")})
      .run();
}

// A player who logs in at one server and counts in a district.
class Counter {
 public:
  Counter(const ServerProcess& server, int district)
      : requests_(server.connect(), [] { return Time{0}; }) {
    login_.createGuest();
    until([&] { return !model_.districts().empty(); });
    enter(district);
    begin();
  }
  // Time limit for an answer.
  void logInAnew(int district) {
    requests_.giveUp();
    login_.resume(*model_.account());
    enter(district);
    begin();
  }
  void enter(int district) {
    until([&] { return !requests_.pending(); });
    model_.choose(district);
    bool entered = false;
    login_.enterDistrict([&](bool) { entered = true; });
    until([&] { return entered; });
  }
  void begin() {
    static int named = 0;
    bool begun = false;
    login_.createRole("指挥官" + std::to_string(++named), 3, [&] { begun = true; });
    until([&] { return begun; });
    answered_ = 0;
  }

  void poll() {
    if (!requests_.pending()) {
      count_ = requests_.send("killed.count", {}, [this](const Reply& reply) {
        EXPECT_EQ(reply.get<int64_t>("count"), ++answered_);
      });
    }
    requests_.poll();
  }
  int64_t answered() const { return answered_; }

  // The status of each district.
  std::string statuses() {
    until([&] { return !requests_.pending(); });
    login_.listDistricts();
    until([&] { return !requests_.pending(); });
    std::string all;
    for (const auto& district : model_.districts()) all += district.status + ' ';
    return all;
  }

 private:
  template <class Happened>
  void until(Happened happened) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    while (!happened()) {
      if (std::chrono::steady_clock::now() > end) throw std::runtime_error("no server answers");
      requests_.poll();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  }

  TestFolder folder_;
  Requests requests_;
  LoginModel model_{folder_ / "accounts.json", "test"};
  LoginService login_{requests_, model_};
  PendingReply count_;
  int64_t answered_ = 0;
};

TEST(Processes, PlayOnWhenOneIsKilledAndLoseNothing) {
  const TestCertificate certificate;
  const std::string storage = TestPostgres::shared().newDatabase();
  ServerProcess first(certificate, storage, "1 2");
  ServerProcess second(certificate, storage, "3 4");
  Counter stays(first, 1), moves(first, 4);
  const auto play = [&](Counter& player, int64_t more) {
    const int64_t enough = player.answered() + more;
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    while (player.answered() < enough && std::chrono::steady_clock::now() < end) {
      stays.poll();
      moves.poll();
    }
    ASSERT_GE(player.answered(), enough);
  };
  play(moves, 50);
  for (int kill = 0; kill < 3; ++kill) {
    second.kill();
    const int64_t before = moves.answered();
    play(stays, 50);
    EXPECT_LE(moves.answered(), before + 1) << "who played there?";
    EXPECT_THAT(stays.statuses(), testing::EndsWith("维护 维护 "));
    second.start();
    play(moves, 50);
    EXPECT_THAT(stays.statuses(), testing::Not(testing::HasSubstr("维护")));
  }
  second.kill();
  moves.poll();
  moves.logInAnew(2);
  play(moves, 50);

  // Who begins anew elsewhere may lose the connection before the role has a name.
  stays.enter(2);
  first.kill();
  first.start();
  stays.begin();
  play(stays, 50);
}

}  // namespace
