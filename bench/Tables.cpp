// Loading tables into typed, indexed rows, beside simdjson's bare parse of the same files.
#include "rules/Tables.h"

#include <benchmark/benchmark.h>
#include <simdjson.h>

#include <optional>

#include "rules/Chapter.h"
#include "rules/Checkpoint.h"
#include "rules/Help.h"
#include "rules/Monster.h"
#include "rules/RedDotType.h"
#include "rules/Scene.h"
#include "rules/Unlocks.h"

namespace {

const std::filesystem::path folder = std::filesystem::canonical("/proc/self/exe").parent_path();
const std::vector<std::filesystem::path> folders{folder / "res/data", folder / "data"};

template <class... Row>
struct Rows {
  static void load(const Tables& tables) { (tables.of<Row>(), ...); }
  static std::vector<std::string> files() { return {TableFile(folders, Row::table).path()...}; }
};
using Shipped = Rows<Monster, Checkpoint, Scene, Chapter, Unlock, ModuleRules, RedDotType>;

void loadTables(benchmark::State& state) {
  std::optional<Tables> tables;
  for (auto _ : state) {
    state.PauseTiming();
    tables.emplace(folders);
    state.ResumeTiming();
    Shipped::load(*tables);
  }
}
BENCHMARK(loadTables)->Unit(benchmark::kMillisecond);

void parseTablesBare(benchmark::State& state) {
  const auto files = Shipped::files();
  for (auto _ : state) {
    for (const auto& file : files) {
      simdjson::dom::parser parser;
      benchmark::DoNotOptimize(parser.load(file).error());
    }
  }
}
BENCHMARK(parseTablesBare)->Unit(benchmark::kMillisecond);

}  // namespace
