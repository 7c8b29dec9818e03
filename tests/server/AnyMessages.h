/*
 * Runs a game server in a folder of its own and feeds it lines of text as one client after
 * another. Each play sets up a new account with a role, experience and resources, then sends the
 * given lines, one message each. The client keeps a Player up to date from the answers and checks
 * it after each of them, so a debt shows at the message that caused it.
 */
#pragma once

#include <algorithm>
#include <stdexcept>
#include <string>
#include <string_view>

#include "TestFolder.h"
#include "rules/Commander.h"
#include "rules/Holdings.h"
#include "server/GameServer.h"

// A rich player who sends whatever they are given, client by client; ids begin at 100. Throws if
// the server doesn't answer each client, fails at one, or lets the player get into debt.
class AnyMessages {
 public:
  explicit AnyMessages(const Tables& tables)
      : server_(tables,
                {.storage = folder_ / "game.sqlite", .clock = [this] { return now_; }, .seed = 1}) {
  }

  void play(std::string_view lines) {
    now_ += hours(1);  // or new guests would be limited
    // A new number for each play gives a new key and role name, so plays don't meet as the same
    // account.
    const std::string number = std::to_string(++players_);
    const std::string secret = number + std::string(32, 'k');
    AnyClient client(server_);
    client.say(R"({"id":0,"do":"session.open","key":")" + secret + "\"}");
    client.say(R"({"id":1,"do":"account.create_guest","token":")" + secret + "\"}");
    client.say(R"({"id":2,"do":"district.enter","district":1})");
    client.say(R"({"id":3,"do":"role.create","head":1,"name":"any)" + number + "\"}");
    client.say(R"({"id":4,"do":"test.exp","count":3000000})");
    for (int resource : {1, 3, 4, 5, 7, 8, 20, 28}) {
      // Gives ids 11 to 38, clear of the 0 to 4 above and of the given messages from 100.
      client.say("{\"id\":" + std::to_string(10 + resource) +
                 R"(,"do":"test.gift","num":900000,"type":)" + std::to_string(resource) + '}');
    }
    while (!lines.empty()) {
      // Without a newline at the end, find gives npos; the smaller value makes the rest the last
      // line, and the second min keeps remove_prefix within it.
      const size_t end = std::min(lines.find('\n'), lines.size());
      client.say(std::string(lines.substr(0, end)));
      lines.remove_prefix(std::min(end + 1, lines.size()));
    }
  }

 private:
  class AnyClient : public GameServer::Client {
   public:
    explicit AnyClient(GameServer& server) : GameServer::Client(server, {"any"}) {}

    void say(const std::string& text) {
      answers_ = 0;
      receive(text);
      // The answer has to arrive while receive runs, as nothing waits for it here.
      if (answers_ != 1) throw std::runtime_error("not answered once: " + text);
    }

   private:
    void send(const std::string& text) override {
      const Json message = Json::parse(text);
      // Messages without an id are sent by the server of its own accord and don't count as
      // answers.
      if (!message["id"].exists()) return;
      ++answers_;
      if (message["code"].integer() == 1004) throw std::runtime_error("a fault of the server");
      for (const char* part : {"state", "changes"}) {
        if (message[part].exists()) player_.apply(message[part]);
      }
      for (const auto& [type, amount] : player_.get<Commander>().resources) {
        if (amount < 0) throw std::runtime_error("a debt");
      }
      for (const auto& [item, count] : player_.get<Depot>().items) {
        // Stricter than for resources: an item that is used up has to leave the depot, so even a
        // count of 0 is an error.
        if (count <= 0) throw std::runtime_error("a debt of items");
      }
    }

    int answers_ = 0;
    Player player_;
  };

  TestFolder folder_;
  Time now_ = 1'700'000'000;
  int players_ = 0;
  // Must stay last: it is built with the folder and a clock that reads now_, and is destroyed
  // before both.
  GameServer server_;
};
