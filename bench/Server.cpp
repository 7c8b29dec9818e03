#include <benchmark/benchmark.h>

#include <filesystem>
#include <future>

#include "rules/Holdings.h"
#include "server/Request.h"
#include "tests/server/TestFolder.h"

namespace {

// As much as a player far into the campaign has.
struct Progress {
  static constexpr const char* section = "benchProgress";
  std::map<int, DailyCount> checkpoints;
  void fields(auto& f) { f("checkpoints", checkpoints); }
};

const Feature fights{
    {"bench.fight",
     [](Request& request) -> Outcome {
       const int checkpoint = request.arg<int>("checkpoint");
       request.player().edit<Progress>().checkpoints[checkpoint].add(request.now());
       request.grant({{100, AwardType::Silver, 0}});
       request.gainExp(request.playerId(), 1);
       return done;
     }},
    {"bench.tell", [](Request& request) -> Outcome {
       request.pushToAll("bench.told", std::string(100, 'x'));
       return done;
     }}};

class Client : public GameServer::Client {
 public:
  explicit Client(GameServer& server, int number = 0)
      : GameServer::Client(server, {"bench" + std::to_string(number)}) {
    const std::string key = std::to_string(number) + std::string(32, 'k');
    receive(R"({"id":0,"do":"session.open","key":")" + key + "\"}");
    request("\"account.create_guest\",\"token\":\"" + key + '"');
    request(R"("district.enter","district":1)");
    request(R"("role.create","name":"指挥官)" + std::to_string(number) + R"(","head":1)");
  }
  void request(const std::string& rest) {
    receive("{\"id\":" + std::to_string(++id_) + ",\"do\":" + rest + '}');
    if (answer_.find("\"code\":0") == std::string::npos) throw std::runtime_error(answer_);
  }
  void fight(int checkpoint) {
    request("\"bench.fight\",\"checkpoint\":" + std::to_string(checkpoint));
  }

 private:
  void send(const std::string& text) override { answer_ = text; }
  int64_t id_ = 0;
  std::string answer_;
};

// A server with a storage of its own.
class Bench {
 public:
  explicit Bench(bool forMany)
      : server_(tables(), {.storage = folder_ / "bench.sqlite",
                           .clock = [] { return Time{1'700'000'000}; },
                           .forMany = forMany}) {}
  GameServer& server() { return server_; }

 private:
  static const Tables& tables() {
    static const auto home = std::filesystem::canonical("/proc/self/exe").parent_path();
    static const Tables tables({home / "res/data", home / "data"});
    return tables;
  }
  TestFolder folder_;
  GameServer server_;
};

// The requests of a player far into the campaign, each one committed before its answer: as in the
// game that holds its own server.
void serverRequests(benchmark::State& state) {
  Bench bench(false);
  Client client(bench.server());
  int checkpoint = 0;
  const auto fight = [&] { client.fight(checkpoint = checkpoint % 964 + 1); };
  for (int i = 0; i < 964; ++i) fight();
  for (auto _ : state) fight();
  state.SetItemsProcessed(state.iterations());
}
BENCHMARK(serverRequests)->UseRealTime();

// What the thread that plays does for a thousand players, fifty of whom are stored together by
// another one. Its own time is the CPU's.
void sharedRequests(benchmark::State& state) {
  Bench bench(true);
  std::vector<std::unique_ptr<Client>> clients;
  for (int i = 0; i < 1000; ++i) clients.push_back(std::make_unique<Client>(bench.server(), i));
  size_t next = 0;
  std::future<void> synchronizing;
  const auto fight = [&] {
    clients[next++ % clients.size()]->fight(1);
    if (next % 50) return;
    if (synchronizing.valid()) synchronizing.get();
    Storage& storage = bench.server().storage();
    storage.commitGroup();
    synchronizing = std::async(std::launch::async, [&] { storage.flush(); });
  };
  for (size_t i = 0; i < clients.size(); ++i) fight();
  for (auto _ : state) fight();
  state.SetItemsProcessed(state.iterations());
}
BENCHMARK(sharedRequests);

}  // namespace
