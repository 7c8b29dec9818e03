#pragma once

#include <gtest/gtest.h>

#include <fstream>
#include <iterator>
#include <string>
#include <vector>

#include "../rules/Shipped.h"
#include "TestFolder.h"
#include "TestPostgres.h"
#include "rules/Player.h"
#include "rules/data/Json.h"
#include "server/GameServer.h"
#include "server/Store.h"

inline int codeOf(Refusal refusal) {
  return static_cast<int>(refusal);
}

// Tests run with either engine of the storage.
inline std::string newStorage(const TestFolder& folder) {
  if (std::getenv("TEST_ON_POSTGRES")) return TestPostgres::shared().newDatabase();
  return folder / "game.sqlite";
}

// A server that a test may restart, with a clock that it sets.
struct TestServer {
  TestServer() = default;
  // One that plays some of the districts in another's storage.
  TestServer(const std::string& storage, std::set<int> districts, const std::string& address)
      : storage(storage), districts(std::move(districts)), address(address) {}

  TestFolder folder;
  static constexpr Time firstTime = 1'700'000'000;
  Time now = firstTime;
  std::function<Time()> passed = {};  // how much time has passed; without it, `now` tells all
  std::shared_ptr<const Store> store = std::make_shared<TestStore>();
  bool forMany = false;
  std::unique_ptr<Tables> newTables = {};  // in place of the shipped ones, see update()
  std::string storage = newStorage(folder);
  std::set<int> districts = {};
  std::string address = {};
  std::unique_ptr<GameServer> server = start();

  std::unique_ptr<GameServer> start() {
    return std::make_unique<GameServer>(newTables ? *newTables : shippedTables(),
                                        GameServer::Settings{.storage = storage,
                                                             .clock = [this] { return now; },
                                                             .passed = passed,
                                                             .seed = 7,
                                                             .store = store,
                                                             .districts = districts,
                                                             .address = address,
                                                             .forMany = forMany});
  }
  void restart() {
    server.reset();
    server = start();
  }
  // Starts anew with a newer table: from that row on, the first such text has become the other.
  void update(const std::string& table, const std::string& row, const std::string& text,
              const std::string& other) {
    std::ifstream shipped(shippedFolders().front() / (table + ".json"));
    std::string rows{std::istreambuf_iterator<char>(shipped), {}};
    const size_t place = rows.find(text, rows.find('"' + row + "\": {"));
    if (place == rows.npos) throw std::runtime_error(table + " has no such text");
    const auto file = folder / "tables" / (table + ".json");
    create_directories(file.parent_path());
    std::ofstream(file) << rows.replace(place, text.size(), other);
    auto folders = shippedFolders();
    folders.insert(folders.begin(), folder / "tables");
    server.reset();
    newTables = std::make_unique<Tables>(folders);
    server = start();
  }
};

// A client that writes its messages by hand. Its `player` follows the server's answers.
class TestClient : GameServer::Client {
 public:
  explicit TestClient(TestServer& test, const std::string& key = std::string(32, 'k'),
                      const std::string& address = "here")
      : Client(*test.server, {address}) {
    sendText(R"({"id":0,"do":"session.open","key":")" + key + "\"}");
  }

  Json sendText(const std::string& text) {
    answer_ = {};
    receive(text);
    return answer_;
  }
  // `arguments` are the further fields of the message: R"("name":"Li")".
  Json request(const std::string& request, const std::string& arguments = "") {
    return sendText("{\"id\":" + std::to_string(++lastId) + ",\"do\":\"" + request + '"' +
                    (arguments.empty() ? "" : ',' + arguments) + '}');
  }
  static int code(const Json& answer) { return static_cast<int>(answer["code"].integer()); }

  // A new guest with a role.
  Json play(const std::string& name = "指挥官", int district = 1) {
    request("account.create_guest", R"("token":")" + std::string(32, 't') + name + '"');
    request("district.enter", "\"district\":" + std::to_string(district));
    return request("role.create", R"("head":2,"name":")" + name + '"');
  }

  int64_t lastId = 0;
  std::vector<Json> pushes;
  Player player;

 private:
  void send(const std::string& text) override {
    const Json message = Json::parse(text);
    (message["id"].exists() ? answer_ : pushes.emplace_back()) = message;
    for (const char* part : {"state", "changes"}) {
      if (message["id"].exists() && message[part].exists()) player.apply(message[part]);
    }
  }

  Json answer_;
};
