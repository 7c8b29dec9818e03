/*
 * Tells whether a player may set a formation or advance a tank. Both checks change nothing and
 * return the first reason against it, or nothing if there is none, so the order of the tests
 * decides which refusal the player sees.
 */
#include "rules/Embattle.h"

#include <algorithm>

#include "rules/Advancement.h"
#include "rules/Commander.h"
#include "rules/Holdings.h"
#include "rules/Tables.h"
#include "rules/Unlocks.h"

std::optional<Refusal> whyNotEmbattle(const Player& player, const std::array<TankId, 6>& places) {
  const auto& owned = player.get<Garage>().tanks;
  bool empty = true;
  for (size_t place = 0; place < places.size(); ++place) {
    if (places[place] == TankId{}) continue;
    empty = false;
    if (!owned.contains(places[place])) return tankNotOwned;
    // Only later places need a look: earlier ones were already compared with this one.
    const auto others = places.begin() + place + 1;
    if (std::find(others, places.end(), places[place]) != places.end()) return tankPlacedTwice;
  }
  // Six empty places are refused too.
  return empty ? std::optional(formationEmpty) : std::nullopt;
}

std::optional<Refusal> whyNotAdvance(const Tables& tables, const Player& player, TankId tank,
                                     Time now) {
  if (!isOpen(tables, "advance", player.get<Commander>().level)) return featureClosed;
  const auto& tanks = player.get<Garage>().tanks;
  const auto owned = tanks.find(tank);
  if (owned == tanks.end()) return tankNotOwned;
  // This comes before nextAdvance, so that a tank without a plan isn't called fully advanced; at()
  // below also relies on it.
  if (!tables.of<AdvancePlan>().find(tank)) return neverAdvances;
  const AdvanceLevel* next = nextAdvance(tables, tank, owned->second.advance);
  if (!next) return fullyAdvanced;
  if (owned->second.level < next->tankLevel) return tankLevelTooLow;
  for (const AwardEntry& cost : advancePrice(tables.of<AdvancePlan>().at(tank), *next)) {
    if (const auto no = whyNotPay(player, cost.type, cost.num, now)) return no;
  }
  return std::nullopt;
}
