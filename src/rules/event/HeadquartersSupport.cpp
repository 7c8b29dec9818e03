/*
 * Times the consignments and picks one by commander level. The next arrival follows from when the
 * last one was taken.
 */
#include "rules/event/HeadquartersSupport.h"

#include "rules/Commander.h"
#include "rules/data/Tables.h"

const TimedEvent headquartersSupport{"headquarters_support"};

Consignment Consignment::read(const Record& r) {
  return {r.id(), r.integer("level_min"), r.integer("level_max"), r.awards("award")};
}

Time arrivalOf(const Player& player) {
  const Time taken = player.get<HeadquartersSupport>().taken;
  // A `taken` of 0 means none so far, so the first wait is one hour from the commander's creation.
  return taken ? taken + supportTravels : player.get<Commander>().created + firstSupportTravels;
}

const Consignment& consignmentFor(const Tables& tables, int level) {
  const auto& rows = tables.of<Consignment>().rows();
  for (const Consignment& row : rows) {
    if (level >= row.lowest && level <= row.highest) return row;
  }
  // Levels below the bands or in a gap between them end here too. The table needs at least one
  // row.
  return rows.back();
}

std::optional<Refusal> whyNotTakeSupport(const Tables& tables, const Player& player, Time now) {
  if (!headquartersSupport.run(tables, player, now)) return eventOver;
  return now < arrivalOf(player) ? std::optional(supportOnTheWay) : std::nullopt;
}
