#include <array>
#include <atomic>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/write.hpp>
#include <thread>

#include "NetworkServer.h"
#include "rules/Holdings.h"
#include "rules/Mail.h"
#include "service/EmbeddedDoor.h"

namespace {

namespace asio = boost::asio;

// A connection between client and server that can be cut just after the server has answered. It may
// begin with a proxy's header.
class Wire {
 public:
  explicit Wire(uint16_t server, std::string header = "")
      : server_(asio::ip::address_v4::loopback(), server), header_(std::move(header)) {
    accept();
    thread_ = std::thread([this] { io_.run(); });
  }
  ~Wire() {
    io_.stop();
    thread_.join();
  }
  uint16_t port() const { return acceptor_.local_endpoint().port(); }
  void loseNextAnswer() { losing_ = true; }
  bool hasLostIt() const { return !losing_; }

 private:
  using tcp = asio::ip::tcp;
  struct End {
    tcp::socket socket;
    std::array<char, 65536> received{};
  };
  struct Link {
    End client, server;
  };

  void accept() {
    acceptor_.async_accept([this](boost::system::error_code, tcp::socket client) {
      auto link = std::make_shared<Link>(Link{{std::move(client)}, {tcp::socket(io_)}});
      link->server.socket.connect(server_);
      asio::write(link->server.socket, asio::buffer(header_));
      carry(link, link->client, link->server);
      carry(link, link->server, link->client);
      accept();
    });
  }

  void carry(std::shared_ptr<Link> link, End& from, End& to) {
    from.socket.async_read_some(
        asio::buffer(from.received),
        [this, link, &from, &to](boost::system::error_code error, size_t size) {
          const bool lost = &from == &link->server && !error && losing_.exchange(false);
          if (!error && !lost) asio::write(to.socket, asio::buffer(from.received, size), error);
          if (!error && !lost) return carry(link, from, to);
          link->client.socket.close(error);
          link->server.socket.close(error);
        });
  }

  asio::io_context io_;
  const tcp::endpoint server_;
  const std::string header_;
  tcp::acceptor acceptor_{io_, {asio::ip::address_v4::loopback(), 0}};
  std::atomic<bool> losing_ = false;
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
  const auto embedded =
      play(openEmbeddedDoor(shippedTables(), {.storage = folder / "game.sqlite",
                                              .clock = [] { return TestServer::firstTime; },
                                              .seed = 7}));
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

TEST(Doors, WhatCameWhileTheConnectionWasLostIsLearntAfterwards) {
  NetworkServer server;
  Requests sleeper(server.connect(), [] { return TestServer::firstTime; });
  Requests writer(server.connect(), [] { return TestServer::firstTime; });
  const auto enter = [](Requests& requests, const std::string& name) {
    requests.tell("account.create_guest", {{"token", std::string(32, 't') + name}});
    requests.tell("district.enter", {{"district", 1}});
    requests.tell("role.create", {{"name", name}, {"head", 3}});
    finish(requests);
  };
  enter(sleeper, "林雪");
  enter(writer, "哈里斯");
  int returns = 0;
  const Subscription told = sleeper.onReturn([&] { ++returns; });
  server.stop();
  server.start();
  writer.tell("mail.write", {{"to", "林雪"}, {"text", "在吗"}});
  finish(writer);
  for (int i = 0; i < 5000 && sleeper.user().get<Mailbox>().mails.empty(); ++i) {
    sleeper.poll();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_EQ(sleeper.user().get<Mailbox>().mails.size(), 1u);
  finish(sleeper);
  EXPECT_EQ(returns, 1);
}

TEST(Doors, AProxyIsKnownHoweverItsAddressIsWritten) {
  NetworkServer server({"::ffff:127.0.0.1"});
  const Wire proxy(server.port(), "PROXY TCP4 192.0.2.7 192.0.2.9 50000 8443\r\n");
  Requests requests(server.connect(proxy.port()), [] { return Time{0}; });
  requests.tell("account.create_guest", {{"token", std::string(32, 't')}});
  finish(requests);
}

void enterAsTester(Requests& requests) {
  const std::string token(32, 't');
  requests.tell("account.register", {{"name", "tester"}, {"password", "secret"}, {"token", token}});
  requests.tell("account.login", {{"name", "tester"}, {"password", "secret"}, {"token", token}});
  requests.tell("district.enter", {{"district", 1}});
  requests.tell("role.create", {{"name", "指挥官"}, {"head", 3}});
}

TEST(Doors, WhoseConnectionBreaksInAPurchaseHasPaidOnce) {
  NetworkServer server;
  Wire wire(server.port());
  Requests requests(server.connect(wire.port()), [] { return TestServer::firstTime; });
  enterAsTester(requests);
  requests.tell("test.gift", {{"num", 100}, {"type", 1}});
  finish(requests);
  const int64_t energy = requests.user().amount(AwardType::Energy);

  wire.loseNextAnswer();
  int purchases = 0;
  const auto purchase = requests.send("energy.buy", {}, [&](const Reply&) { ++purchases; });
  finish(requests);
  EXPECT_TRUE(wire.hasLostIt());
  EXPECT_EQ(purchases, 1);
  EXPECT_EQ(requests.user().amount(AwardType::Diamond), 80);
  EXPECT_EQ(requests.user().amount(AwardType::Energy), energy + energyPerPurchase);
}

TEST(Doors, WhoseConnectionBreaksInTradeGetsAndPaysOnce) {
  NetworkServer server;
  Wire wire(server.port());
  Requests requests(server.connect(wire.port()), [] { return TestServer::firstTime; });
  enterAsTester(requests);
  requests.tell("test.gift", {{"num", 5}, {"type", 14}, {"what", 5}});
  requests.tell("test.gift", {{"num", 5}, {"type", 14}, {"what", 7}});
  std::string receipt;
  const auto order =
      requests.send("recharge.order", {{"product", "pq30"}},
                    [&](const Reply& reply) { receipt = reply.get<std::string>("order"); });
  finish(requests);
  const auto breaking = [&](const char* request, Requests::Arguments arguments) {
    wire.loseNextAnswer();
    requests.tell(request, arguments);
    finish(requests);
    EXPECT_TRUE(wire.hasLostIt()) << request;
  };
  const auto amount = [&](AwardType type) { return requests.user().amount(type); };

  breaking("recharge.confirm", {{"receipt", receipt}});
  EXPECT_EQ(amount(AwardType::Diamond), 600);
  breaking("award.claim", {{"ladder", "vip_daily"}, {"row", 2}});
  EXPECT_EQ(amount(AwardType::Diamond), 610);
  const int64_t silver = amount(AwardType::Silver);
  breaking("item.sell", {{"item", 5}, {"count", 2}});
  EXPECT_EQ(amount(AwardType::Silver), silver + 200'000);
  breaking("item.use", {{"item", 7}, {"count", 2}});
  EXPECT_EQ(amount(AwardType::BlueIron), 100);
  breaking("offer.buy", {{"shop", "prop_shop"}, {"offer", 1}, {"count", 3}});
  EXPECT_EQ(amount(AwardType::BlueIron), 25);
  EXPECT_EQ(requests.user().get<Depot>().items,
            (std::map<ItemId, int64_t>{{ItemId{1}, 3}, {ItemId{5}, 3}, {ItemId{7}, 3}}));
}

// A door that is lost when the test wants it.
class ShakyDoor : public Door {
 public:
  explicit ShakyDoor(std::unique_ptr<Door> door, const bool& lost)
      : door_(std::move(door)), lost_(lost) {}
  void send(const std::string& text) override { door_->send(text); }
  State poll(const std::function<void(const std::string&)>& receive) override {
    return lost_ ? State::Lost : door_->poll(receive);
  }

 private:
  std::unique_ptr<Door> door_;
  const bool& lost_;
};

// A door whose other side is the test.
class BareDoor : public Door {
 public:
  explicit BareDoor(std::vector<std::string>& sent, std::vector<std::string>& received)
      : sent_(sent), received_(received) {}
  void send(const std::string& text) override { sent_.push_back(text); }
  State poll(const std::function<void(const std::string&)>& receive) override {
    for (const std::string& text : std::exchange(received_, {})) {
      if (text == "lost") return State::Lost;
      receive(text);
    }
    return State::Open;
  }

 private:
  std::vector<std::string>&sent_, &received_;
};

TEST(Doors, AnAnswerFromBeforeTheLatestLossIsntTheLatestState) {
  std::vector<std::string> sent, received;
  Requests requests(std::make_unique<BareDoor>(sent, received), [] { return Time{0}; });
  int returns = 0;
  const Subscription told = requests.onReturn([&] { ++returns; });
  const auto hear = [&](const std::string& text) {
    received = {text};
    requests.poll();
  };
  requests.poll();
  const std::string opened = R"({"id":0,"code":0,"plays":true})";
  hear(opened);
  hear("lost");  // with the answer to the first refresh
  requests.poll();
  hear(opened);
  hear(R"({"id":1,"code":0})");  // the server repeats it
  EXPECT_EQ(returns, 0);
  EXPECT_EQ(sent.back(), R"({"id":2,"do":"state.refresh","whole":true,"asks":true})");
  hear(R"({"id":2,"code":0})");
  EXPECT_EQ(returns, 1);
}

TEST(Doors, WhoseRoleHasEndedMeanwhileIsToldWithoutATap) {
  std::vector<std::string> sent, received;
  Requests requests(std::make_unique<BareDoor>(sent, received), [] { return Time{0}; });
  int times = 0;
  const Subscription told = requests.onVacancy([&] { ++times; });
  const auto open = [&](const std::string& answer) {
    received = {"lost"};
    requests.poll();
    requests.poll();
    received = {answer};
    requests.poll();
  };
  open(R"({"id":0,"code":0})");
  EXPECT_EQ(times, 1);
  requests.tell("district.enter", {{"district", 1}});  // on its way to another server
  open(R"({"id":0,"code":0})");
  EXPECT_EQ(times, 1);
}

TEST(Doors, WhoWasReplacedIsToldWhyUntilTheyPlayAgain) {
  std::vector<std::string> sent, received;
  Requests requests(std::make_unique<BareDoor>(sent, received), [] { return Time{0}; });
  std::vector<bool> told;
  const Subscription rejected = requests.onLoginRejected([&](bool why) { told.push_back(why); });
  const auto hear = [&](const std::string& text) {
    received = {text};
    requests.poll();
  };
  hear(R"({"id":0,"code":0})");
  hear(R"({"do":"session.replaced"})");  // a screen that is about to change may not show it
  requests.tell("state.refresh");
  requests.poll();
  hear(R"({"id":1,"code":1003})");
  requests.tell("district.enter");
  requests.poll();
  hear(R"({"id":2,"code":0,"state":{}})");
  requests.tell("state.refresh");
  requests.poll();
  hear(R"({"id":3,"code":1003})");
  EXPECT_EQ(told, (std::vector{true, true, false}));
}

TEST(Doors, WhoLogsInAgainHearsNothingOfTheLastLogin) {
  std::vector<std::string> sent, received;
  Requests requests(std::make_unique<BareDoor>(sent, received), [] { return Time{0}; });
  int told = 0, answers = 0;
  const Subscription rejected = requests.onLoginRejected([&](bool) { ++told; });
  const auto hear = [&](const std::string& text) {
    received = {text};
    requests.poll();
  };
  requests.poll();
  hear(R"({"id":0,"code":0})");
  const auto count = [&](const Reply&) { ++answers; };
  const PendingReply view = requests.send("legion.view", {}, count);
  const PendingReply list = requests.send("district.list", {}, count);
  requests.poll();
  requests.endLogin();
  const PendingReply again = requests.send("district.list", {}, count);
  hear(R"({"id":1,"code":1003})");
  EXPECT_EQ(told, 0);
  EXPECT_EQ(sent.back(), R"({"id":3,"do":"district.list","asks":true})");
  hear(R"({"id":3,"code":0})");
  EXPECT_EQ(answers, 1);
  requests.tell("state.refresh");
  requests.poll();
  hear(R"({"id":4,"code":1003})");
  EXPECT_EQ(told, 1);
}

TEST(Doors, ImpatientFingersPayOnce) {
  TestFolder folder;
  bool lost = false;
  Requests requests(
      std::make_unique<ShakyDoor>(
          openEmbeddedDoor(shippedTables(), {.storage = folder / "game.sqlite",
                                             .clock = [] { return TestServer::firstTime; }}),
          lost),
      [] { return TestServer::firstTime; });
  requests.tell("account.create_guest", {{"token", std::string(32, 't')}});
  requests.tell("district.enter", {{"district", 1}});
  requests.tell("role.create", {{"name", "指挥官"}, {"head", 3}});
  requests.tell("test.gift", {{"num", 200}, {"type", 1}});
  EXPECT_EQ(requests.awaited(), 0);
  finish(requests);

  lost = true;
  int answers = 0;
  PendingReply purchase;
  for (int tap = 0; tap < 9; ++tap) {
    purchase = requests.send("energy.buy", {}, [&](const Reply&) { ++answers; });
    requests.poll();
    EXPECT_EQ(requests.awaited(), 1);
  }
  requests.order("state.refresh");
  EXPECT_EQ(requests.awaited(), 2);
  lost = false;
  finish(requests);
  EXPECT_EQ(answers, 1);
  EXPECT_EQ(requests.user().amount(AwardType::Diamond), 180);

  lost = true;
  purchase = requests.send("energy.buy", {});
  requests.giveUp();
  EXPECT_FALSE(purchase);
  lost = false;
  requests.tell("account.resume", {{"token", std::string(32, 't')}});
  requests.tell("district.enter", {{"district", 1}});
  finish(requests);
  EXPECT_EQ(requests.user().amount(AwardType::Diamond), 180);
}

}  // namespace
