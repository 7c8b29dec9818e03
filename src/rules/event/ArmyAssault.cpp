#include "rules/event/ArmyAssault.h"

#include "rules/Tally.h"
#include "rules/event/EventRefusals.h"

const TimedEvent armyAssault{"army_assault", {Act::TookSupply}};

const Ladder<AssaultPacks> assaultPacks{
    {.name = "army_assault_pack", .event = &armyAssault, .notEarned = goalNotReached},
    [](const Tables& tables, const Player& player, const AssaultPacks& row, Time now) {
      return Progress{suppliesInAssault(tables, player, now), row.times};
    }};

int64_t suppliesInAssault(const Tables& tables, const Player& player, Time now) {
  const auto run = armyAssault.run(tables, player, now);
  return tallyOf(player).since(run, armyAssault, Act::TookSupply);
}

int earningsOfPlace(const Tables& tables, int64_t place) {
  for (const AssaultEarnings& band : tables.of<AssaultEarnings>()) {
    if (place >= band.first && place <= band.last) return band.percent;
  }
  return 100;
}
