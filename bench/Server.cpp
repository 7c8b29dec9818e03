#include <benchmark/benchmark.h>

#include <filesystem>

#include "rules/Holdings.h"
#include "server/Request.h"

namespace {

// As much as a player far into the campaign has.
struct Progress {
  static constexpr const char* section = "benchProgress";
  std::map<int, DailyCount> checkpoints;
  void fields(auto& f) { f("checkpoints", checkpoints); }
};

const Feature fights{{"bench.fight", [](Request& request) -> Outcome {
                        const int checkpoint = request.arg<int>("checkpoint");
                        request.player().edit<Progress>().checkpoints[checkpoint].add(
                            request.now());
                        request.grant({{100, AwardType::Silver, 0}});
                        request.gainExp(request.playerId(), 1);
                        return done;
                      }}};

class Client : public GameServer::Line {
 public:
  explicit Client(GameServer& server) : Line(server, "bench") {
    receive(R"({"id":0,"do":"session.open","key":")" + std::string(32, 'k') + "\"}");
    request("\"account.create_guest\",\"token\":\"" + std::string(32, 't') + '"');
    request(R"("district.enter","district":1)");
    request(R"("role.create","name":"指挥官","head":1)");
  }
  void request(const std::string& rest) {
    receive("{\"id\":" + std::to_string(++id_) + ",\"do\":" + rest + '}');
    if (answer_.find("\"code\":0") == std::string::npos) throw std::runtime_error(answer_);
  }

 private:
  void send(const std::string& text) override { answer_ = text; }
  int64_t id_ = 0;
  std::string answer_;
};

// Requests that change the state, each one stored before its answer; or so many at once, as where
// many are served.
void serverRequests(benchmark::State& state) {
  const int64_t together = state.range(0);
  const auto home = std::filesystem::canonical("/proc/self/exe").parent_path();
  const auto file = home / "bench.sqlite";
  const Tables tables({home / "res/data", home / "data"});
  std::filesystem::remove(file);
  GameServer server(
      tables,
      {.storage = file, .clock = [] { return Time{1'700'000'000}; }, .forMany = together > 1});
  Client client(server);
  int checkpoint = 0;
  const auto fight = [&] {
    checkpoint = checkpoint % 964 + 1;
    client.request("\"bench.fight\",\"checkpoint\":" + std::to_string(checkpoint));
  };
  for (int i = 0; i < 964; ++i) fight();
  int64_t waiting = 0;
  for (auto _ : state) {
    fight();
    if (++waiting % together == 0) server.storage().store();
  }
  state.SetItemsProcessed(state.iterations());
  std::filesystem::remove(file);
}
BENCHMARK(serverRequests)->Arg(1)->Arg(50)->UseRealTime();

}  // namespace
