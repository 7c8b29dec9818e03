#include <atomic>
#include <thread>

#include "TestCertificate.h"
#include "TestServer.h"
#include "server/NetworkDoor.h"
#include "service/EmbeddedDoor.h"
#include "service/RemoteDoor.h"
#include "service/Requests.h"

namespace {

// A server on the network that ends and starts again.
class NetworkServer {
 public:
  NetworkServer() {
    test_.server.reset();
    start();
  }
  ~NetworkServer() { stop(); }

  void start() {
    std::atomic<bool> serving = false;
    thread_ = std::thread([&, this] {
      auto server = test_.start();
      NetworkDoor door(*server, {.port = port_,
                                 .certificate = certificate_.certificate(),
                                 .key = certificate_.key()});
      port_ = door.port();
      door_ = &door;
      serving = true;
      door.run();
    });
    while (!serving) std::this_thread::yield();
  }
  void stop() {
    door_->stop();
    thread_.join();
  }

  std::unique_ptr<Door> connect() {
    return openRemoteDoor(
        {.host = "localhost", .port = port_, .authority = certificate_.certificate()});
  }

 private:
  TestServer test_;
  TestCertificate certificate_;
  uint16_t port_ = 0;
  NetworkDoor* door_ = nullptr;
  std::thread thread_;
};

// Keeps what came through a door.
class Recorder : public Door {
 public:
  Recorder(std::unique_ptr<Door> door, std::vector<std::string>& texts)
      : door_(std::move(door)), texts_(texts) {}
  void send(const std::string& text) override { door_->send(text); }
  State poll(const std::function<void(const std::string&)>& receive) override {
    return door_->poll([&](const std::string& text) {
      texts_.push_back(text);
      receive(text);
    });
  }

 private:
  std::unique_ptr<Door> door_;
  std::vector<std::string>& texts_;
};

void finish(Requests& requests) {
  while (requests.pending()) {
    requests.poll();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
}

// The same day of play through any door.
std::vector<std::string> play(std::unique_ptr<Door> door) {
  std::vector<std::string> texts;
  Requests requests(std::make_unique<Recorder>(std::move(door), texts), [] { return Time{0}; });
  const std::string token(32, 't');
  requests.tell("account.register", {{"name", "tester"}, {"password", "secret"}, {"token", token}});
  requests.tell("account.login", {{"name", "tester"}, {"password", "wrong!"}, {"token", token}});
  requests.tell("district.list");
  requests.tell("district.enter", {{"district", 1}});
  requests.tell("role.create", {{"name", "指挥官"}, {"head", 3}});
  requests.tell("test.gift", {{"num", 3}, {"type", 14}, {"what", 20}});
  requests.tell("item.use", {{"item", 20}, {"count", 3}});
  requests.tell("energy.buy");
  requests.tell("no.such_thing");
  finish(requests);
  return texts;
}

TEST(Doors, BothGiveTheSameAnswers) {
  TestFolder folder;
  const auto embedded = play(openEmbeddedDoor(
      shippedTables(),
      {.storage = folder / "game.sqlite", .clock = [] { return TestServer::firstTime; }, .seed = 7}));
  NetworkServer server;
  EXPECT_EQ(play(server.connect()), embedded);
  EXPECT_EQ(embedded.size(), 10u);
}

TEST(Doors, ALostConnectionIsTakenUpAgain) {
  NetworkServer server;
  Requests requests(server.connect(), [] { return Time{0}; });
  requests.tell("account.create_guest", {{"token", std::string(32, 't')}});
  requests.tell("district.enter", {{"district", 1}});
  requests.tell("role.create", {{"name", "指挥官"}, {"head", 3}});
  finish(requests);
  server.stop();
  requests.tell("test.gift", {{"num", 5}, {"type", 1}});
  for (int i = 0; i < 20; ++i) {
    requests.poll();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_TRUE(requests.pending());
  server.start();
  finish(requests);
  EXPECT_EQ(requests.user().amount(AwardType::Diamond), 5);
}

}  // namespace
