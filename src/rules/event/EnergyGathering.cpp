#include "rules/event/EnergyGathering.h"

#include "rules/Tally.h"
#include "rules/event/EventRefusals.h"

const TimedEvent energyGathering{"junengpinhe", {Act::SpentEnergy}};

namespace {

struct MergeNeed {
  static constexpr const char* table = "junengpinhe_need";
  int id = 0;
  int64_t need = 0;
  static MergeNeed read(const Record& r) { return {r.id(), r.integer<int64_t>("need")}; }
};

}  // namespace

int64_t energyOfMerge(const Tables& tables) {
  return tables.of<MergeNeed>().at(1).need;
}

int64_t gatheredEnergy(const Tables& tables, const Player& player, const EventRun& run) {
  const int64_t spent = tallyOf(player).since(run, energyGathering, Act::SpentEnergy);
  return spent / energyToGatherOne -
         stateOf<JuNengPinHeModel>(player, run).merges * energyOfMerge(tables);
}

std::optional<Refusal> whyNotMergeEnergy(const Tables& tables, const Player& player, Time now) {
  const auto run = energyGathering.run(tables, player, now);
  if (!run) return eventOver;
  if (gatheredEnergy(tables, player, *run) < energyOfMerge(tables)) return goalNotReached;
  return std::nullopt;
}
