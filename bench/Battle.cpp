#include "rules/battle/Battle.h"

#include <benchmark/benchmark.h>

#include "rules/TankModel.h"
#include "tests/rules/Shipped.h"

namespace {

// Six against six of one kind: the longest battles that the campaign sees.
void fullBattle(benchmark::State& state) {
  const Tables& tables = shippedTables();
  Formation side;
  for (size_t slot = 0; slot < formationSlots; ++slot) {
    const TankModel& tank = tables.of<TankModel>().at(TankId(30 + static_cast<int>(slot)));
    side[slot] = {.tank = tank.id,
                  .type = tank.type,
                  .commonSkill = tank.commonSkill,
                  .compatSkill = tank.compatSkill,
                  .talent = tank.talent,
                  .attributes = tank.initial + Attributes(25160, 12580, 100640)};
  }
  uint64_t seed = 0;
  size_t actions = 0;
  for (auto _ : state) {
    const auto report = fight(tables, side, side, ++seed);
    actions += report.actions.size();
  }
  state.SetItemsProcessed(state.iterations());
  state.counters["actions"] =
      static_cast<double>(actions) / static_cast<double>(state.iterations());
}
BENCHMARK(fullBattle);

}  // namespace
