/*
 * Reads missions from their table and works out the exploits that one pays.
 */
#include "rules/garage/Missions.h"

template struct SectionOf<Exploits>;

Mission Mission::read(const Record& r) {
  return {.id = r.id(),
          .title = r.text("title"),
          .commander = r.text("commander"),
          .briefing = r.text("content"),
          .quality = r.integer("quality"),
          .length = r.integer<Time>("time"),
          .weight = r.integer("weight"),
          .diamonds = r.integer<int64_t>("diamond"),
          .exploits = r.integer<int64_t>("military_exploit")};
}

int64_t exploitsOf(const Mission& mission, const IntelligenceBonus* bonus) {
  // Multiplying before dividing loses less: 50 exploits with 15 percent more are 5750 / 100,
  // rounded down to 57.
  return mission.exploits * (100 + (bonus ? bonus->percent : 0)) / 100;
}
