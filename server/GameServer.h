#pragma once

#include <chrono>
#include <deque>
#include <functional>
#include <future>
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
#include "server/GameClock.h"
#include "server/RateLimits.h"
#include "server/States.h"
#include "server/storage/Storage.h"

class Store;
class Tables;

// A client's login. It survives a lost connection and a restart of the server.
struct Session {
  std::string key{};  // a hash of the client's secret; empty until the client opens the session
  int64_t account = 0;
  PlayerId player{};
  int district = 0;
  int64_t lastRequest = 0;  // the last one that changed something
  std::string lastAnswer{};
  int64_t group = 0;          // the client is told when its state changes
  std::string offeredLook{};  // of the name that a newcomer is being offered; not stored
  std::string lastFree{};     // the last request that took no money, though it may; not stored
};

// Holds the state of all players and handles one request after the other.
class GameServer {
 public:
  struct Settings {
    std::string storage;  // see openStorage()
    // What a test or a script sets the time by. Without it the storage's clock counts.
    std::function<Time()> clock = {};
    std::function<Time()> passed = {};  // see GameClock
    // Tests set it so that chance repeats itself. Without it seeds can't be predicted.
    std::optional<uint64_t> seed = {};
    std::shared_ptr<const Store> store = {};  // none: nothing is sold for money
    // The districts that this process plays, if others share the database; none for all.
    std::set<int> districts = {};
    std::string address = {};  // HOST:PORT of this process, for players whom another one sends here
    // Group commit (see Storage): the caller holds answers and pushes back until they are durable.
    bool forMany = false;
    // Is told how long each message and each portion of a job has kept the others waiting.
    std::function<void(std::string_view what, std::chrono::nanoseconds time)> took = {};
  };
  GameServer(const Tables& tables, Settings settings);
  ~GameServer();
  GameServer(const GameServer&) = delete;

  // A connected client. Each way to connect has its own subclass.
  class Client {
   public:
    Client(GameServer& server, Origin origin);
    virtual ~Client();
    Client(const Client&) = delete;

    // Handles one message and answers it. Throws only StorageError.
    void receive(const std::string& text) { receive(read(text)); }
    void receive(const Json& message);
    // Parses a message; nothing if it isn't JSON. Any thread may call it.
    static Json read(std::string_view text);
    // An account alone may be logged in on any number of clients, a role on one.
    bool isPlaying() const { return session_.player != PlayerId{}; }
    bool isLoggedIn() const { return session_.account != 0; }

   protected:
    virtual void send(const std::string& text) = 0;
    // Runs slow work, then finish(). A subclass may run the work on another thread, so that other
    // clients don't wait; until finish() it must not receive further messages from this one.
    virtual void runElsewhere(std::function<void()> work, std::function<void()> finish) {
      work();
      finish();
    }

   private:
    friend class GameServer;
    friend class Request;
    void become(Session session);
    GameServer* server_;  // null once the server is destroyed
    const Origin origin_;
    Session session_;
    std::future<std::string> workResult_;  // or why there is none
    bool isOutdated_ = false;              // its copy of the player's state, as a whole
  };

  Storage& storage() { return *storage_; }

  // Runs daily jobs and cleaning that are due. Each request does it first.
  void tick();
  // Where many are served, long jobs are done in portions, by this. Gives whether there is more.
  bool work();
  void tellTime(std::string_view what, std::chrono::nanoseconds time) const {
    if (settings_.took) settings_.took(what, time);
  }

 private:
  friend class Request;

  struct Push {
    PlayerId to{};  // none: all in the district
    int district = 0;
    std::string text;
  };

  std::string answer(Client& client, int64_t id, const Json& message);
  std::string openSession(Client& client, int64_t id, const Json& message);
  std::string handle(Client& client, int64_t id, const Json& message);
  bool isOurs(int64_t edition);
  bool serves(int district) const;
  void claimDistricts();
  void keepSession(const Session& session, Time now);
  void followClock();
  void mendTimes(const std::set<int>& districts);
  void clean(Time now);
  void findJobs(Time now);
  static void reportFault(const std::string& what, const std::exception& fault);
  std::map<PlayerId, std::string> store(Request& request);
  void undo();
  static constexpr int manySteps = 1'000'000'000;
  void sendPushes();
  uint64_t newSeed();

  const Tables& tables_;
  Settings settings_;
  const std::unique_ptr<Storage> storage_;
  States states_{*storage_, [this](int district) { return serves(district); }};
  std::optional<Random> seeds_;
  RateLimits rateLimits_;
  std::vector<Client*> clients_;
  std::unordered_map<PlayerId, Client*> players_;     // online
  std::set<std::pair<int64_t, PlayerId>> followers_;  // of each group
  std::vector<Push> pushes_;
  std::set<int64_t> otherEditions_;  // of clients that were refused
  std::set<int> districts_;          // that have players
  GameClock clock_;
  Time now_ = 0;
  Time nextJobs_ = 0;
  struct Due {
    const Job& job;
    int district;
    int64_t day;
  };
  std::deque<Due> due_;
  int mostSteps_ = manySteps;
  std::shared_ptr<void> jobMemory_;
  Time nextCleaning_ = 0;
  bool cleans_ = false;  // only one of the processes that share a database does
};
