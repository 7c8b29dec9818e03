/*
 * Reads milestones from tables with differing columns and measures them by counted acts.
 */
#include "rules/event/Milestone.h"

#include "rules/Tally.h"

Milestone Milestone::read(const Record& r) {
  Milestone milestone{
      .id = r.id(), .way = r.integer<ModuleType>("view_id"), .award = r.awards("award")};
  // The need may stand in any of these columns. If a row has several, the last in this order wins;
  // with none it stays 0.
  for (const char* column : {"times", "point", "day", "cash", "diamond"}) {
    if (const auto need = r.findInteger<int64_t>(column)) milestone.need = *need;
  }
  return milestone;
}

Ladder<Milestone>::Measure countOf(Act act, const TimedEvent& event) {
  return [act, &event](const Tables& tables, const Player& player, const Milestone& row, Time now) {
    return Progress{tallyOf(player).since(event.run(tables, player, now), event, act), row.need};
  };
}
