// Loading tables into typed, indexed rows, beside simdjson's bare parse of the same files.
#include "rules/data/Tables.h"

#include <benchmark/benchmark.h>
#include <simdjson.h>

#include <algorithm>
#include <chrono>

#include "rules/Help.h"
#include "rules/RedDotType.h"
#include "rules/Unlocks.h"
#include "rules/battle/Monster.h"
#include "rules/campaign/Chapter.h"
#include "rules/campaign/Checkpoint.h"
#include "rules/campaign/Scene.h"

namespace {

const std::filesystem::path folder = std::filesystem::canonical("/proc/self/exe").parent_path();
const std::vector<std::filesystem::path> folders{folder / "res/data", folder / "data"};

template <class... Row>
struct Rows {
  static void load(const Tables& tables) { (tables.of<Row>(), ...); }
  static std::vector<std::string> files() {
    const Tables tables(folders);
    return {TableFile(tables, folders, Row::table).path()...};
  }
};
using Shipped = Rows<Monster, Checkpoint, Scene, Chapter, Unlock, ModuleRules, RedDotType>;

double secondsOf(const auto& work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// In turns, and by the quickest of each: other work on the machine tells nothing of either.
void loadTables(benchmark::State& state) {
  const auto files = Shipped::files();
  double quickest = 1, quickestBare = 1;
  for (auto _ : state) {
    const Tables tables(folders);
    const double time = secondsOf([&] { Shipped::load(tables); });
    state.SetIterationTime(time);
    quickest = std::min(quickest, time);
    quickestBare = std::min(quickestBare, secondsOf([&] {
                              for (const auto& file : files) {
                                simdjson::dom::parser parser;
                                benchmark::DoNotOptimize(parser.load(file).error());
                              }
                            }));
  }
  state.counters["ms"] = 1000 * quickest;
  state.counters["bare_ms"] = 1000 * quickestBare;
  state.counters["times_bare"] = quickest / quickestBare;
}
BENCHMARK(loadTables)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
