#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

#include "rules/Random.h"
#include "rules/Time.h"
#include "server/Feature.h"
#include "server/RateLimits.h"
#include "server/States.h"
#include "server/storage/Storage.h"

class Store;
class Tables;

// Whom a client has logged in as. It outlives a lost connection and a restart of the server.
struct Session {
  std::string key{};  // a hash of what the client knows; empty until it has opened the session
  int64_t account = 0;
  PlayerId player{};
  int district = 0;
  int64_t lastRequest = 0;  // the last one that changed something
  std::string lastAnswer{};
};

// The one authority: holds all state and answers one request after the other.
class GameServer {
 public:
  struct Settings {
    std::string storage;  // as openStorage() takes it
    std::function<Time()> clock;
    // Makes chance repeat itself, for a test. Without it nobody can foresee what a draw will bring.
    std::optional<uint64_t> seed = {};
    std::shared_ptr<const Store> store = {};  // none: nothing is sold for money
    // Those that are played here, if other processes share the storage; none for all.
    std::set<int> districts = {};
    std::string address = {};  // HOST:PORT, where players reach this process then
    // Answers and pushes may be sent on only after the next store() of the storage.
    bool forMany = false;
  };
  GameServer(const Tables& tables, Settings settings);
  ~GameServer();
  GameServer(const GameServer&) = delete;

  // A client's connection. Each door has its own kind.
  class Line {
   public:
    Line(GameServer& server, std::string address);
    virtual ~Line();
    Line(const Line&) = delete;

    // Handles one message and answers it. Throws only StorageError.
    void receive(const std::string& text) { receive(read(text)); }
    void receive(const Json& message);
    // What a message says, or nothing. Any thread may do it.
    static Json read(std::string_view text);
    bool isLoggedIn() const { return session_.account != 0; }

   protected:
    virtual void send(const std::string& text) = 0;
    // Lets slow work be done where it doesn't hold up the others, and goes on then. No further
    // message may be received in between.
    virtual void runElsewhere(std::function<void()> work, std::function<void()> goOn) {
      work();
      goOn();
    }

   private:
    friend class GameServer;
    friend class Request;
    void become(Session session);
    GameServer* server_;  // none once it is gone
    std::string address_;
    Session session_;
    std::optional<std::string> workResult_;
  };

  Storage& storage() { return *storage_; }

  // Does what is due by the clock. Happens before each request too.
  void tick();

 private:
  friend class Request;

  struct Push {
    PlayerId to{};  // nobody for all
    int district = 0;
    std::string text;
  };

  std::string answer(Line& line, int64_t id, const Json& message);
  std::string openSession(Line& line, int64_t id, const Json& message);
  std::string handle(Line& line, int64_t id, const Json& message);
  bool serves(int district) const;
  void claimDistricts();
  void keepSession(const Session& session, Time now);
  void clean(Time now);
  void runJobs(Time now);
  void runJob(const Job& job, int district, int64_t day);
  std::map<PlayerId, std::string> store(Request& request);
  void undo();
  void sendPushes();
  uint64_t newSeed();

  const Tables& tables_;
  Settings settings_;
  const std::unique_ptr<Storage> storage_;
  States states_{*storage_, [this](int district) { return serves(district); }};
  std::optional<Random> seeds_;
  RateLimits rateLimits_;
  std::vector<Line*> lines_;
  std::unordered_map<PlayerId, Line*> players_;  // who are there
  std::vector<Push> pushes_;
  std::set<int> districts_;  // in which somebody has a role
  Time nextJobs_ = 0;
  Time nextCleaning_ = 0;
  bool cleans_ = false;  // one process does
};
