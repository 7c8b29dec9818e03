/*
 * Spends a share of the silver on drawing recruits in tens. After each draw the best crews are
 * seated, and then one serving member is raised with the spare ones. Seating comes first because
 * only members on a tank of the formation can be raised, so a newcomer has to be seated before
 * raise considers it.
 */
#include "rules/garage/Crew.h"

#include <algorithm>

#include "rules/data/Tables.h"
#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

void seatAll(Life& life) {
  for (const TankId tank : life.player().get<Garage>().formation) {
    if (tank == TankId{} || bestCrew(life.tables(), life.player(), tank) ==
                                crewOf(life.tables(), life.player(), tank)) {
      continue;
    }
    life.request("crew.serve_best", {{"tank", tank}});
  }
}

// Spare members are spent on the one with the lowest level who serves, gunners and generals first.
void raise(Life& life) {
  const auto& crew = life.player().get<Barracks>().crew;
  const auto& formation = life.player().get<Garage>().formation;
  PieceId lowest{};
  // Pairs compare their first half first and false comes before true, so a member with initial
  // attack at level 30 is chosen before one without it at level 1. The start value loses to
  // whoever serves below level 1000.
  std::pair<bool, int> order{true, 1000};
  for (const auto& [id, member] : crew) {
    if (member.tank == TankId{} || std::ranges::find(formation, member.tank) == formation.end()) {
      continue;
    }
    const auto& kind = life.tables().of<CrewKind>().at(member.kind);
    const std::pair own{kind.initial[AttributeType::Attack] == 0, levelOf(life.tables(), member)};
    if (own < order) order = own, lowest = id;
  }
  const auto spare = spareCrew(life.tables(), life.player());
  const std::set<PieceId> spent(spare.begin(), spare.end());
  // The empty id means that nobody serves on a tank of the formation.
  if (lowest == PieceId{} || whyNotRaiseCrew(life.tables(), life.player(), lowest, spent)) {
    return;
  }
  life.request("crew.raise", {{"member", lowest}, {"spent", spent}});
}

// With the same part of the silver, however often they look in.
void muster(Life& life) {
  if (!life.isOpen("passenger")) return;
  seatAll(life);
  // Two fifths of the silver, divided by the entries in hours: 1,000,000 silver and four entries
  // make 100,000 for this visit.
  int64_t budget = life.has(AwardType::Silver) * 2 / 5 / std::ssize(life.style().hours);
  const int64_t price = crewPrice(CrewPool::Recruits, 10).num;
  for (; budget >= price; budget -= price) {
    if (whyNotDrawCrew(life.tables(), life.player(), CrewPool::Recruits, 10, life.now())) break;
    if (!life.request("crew.draw", {{"pool", CrewPool::Recruits}, {"count", 10}})) return;
    seatAll(life);
    raise(life);
  }
}

const Habit crew{"crew", When::Strengthen, muster};

}  // namespace
