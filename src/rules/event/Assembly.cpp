#include "rules/event/Assembly.h"

#include "rules/Holdings.h"
#include "rules/Tally.h"
#include "rules/event/EventRefusals.h"

const TimedEvent assembly{"assembly", {Act::SpentEnergy}};

int64_t assemblyEnergy(const Player& player, const EventRun& run) {
  return tallyOf(player).since(run, assembly, Act::SpentEnergy) -
         stateOf<Assembly>(player, run).energy;
}

const AssemblyStep* nextStep(const Tables& tables, const Player& player, const EventRun& run) {
  const auto& steps = tables.of<AssemblyStep>().rows();
  const auto passed = size_t(stateOf<Assembly>(player, run).steps);
  return passed < steps.size() ? &steps[passed] : nullptr;
}

std::optional<Refusal> whyNotAssemble(const Tables& tables, const Player& player, bool pays,
                                      Time now) {
  const auto run = assembly.run(tables, player, now);
  if (!run) return eventOver;
  const AssemblyStep* step = nextStep(tables, player, *run);
  if (!step) return attemptsUsedUp;
  if (assemblyEnergy(player, *run) >= step->energy) return std::nullopt;
  return pays ? whyNotPay(player, AwardType::Diamond, step->diamonds, now)
              : std::optional(goalNotReached);
}
