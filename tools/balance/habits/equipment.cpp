#include "rules/Equipment.h"

#include <algorithm>

#include "rules/Alloy.h"
#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

std::vector<PieceId> wornPieces(const Life& life) {
  const auto& formation = life.player().get<Garage>().formation;
  std::vector<PieceId> worn;
  for (const auto& [id, piece] : life.player().get<Armoury>().pieces) {
    if (piece.tank != TankId{} &&
        std::find(formation.begin(), formation.end(), piece.tank) != formation.end()) {
      worn.push_back(id);
    }
  }
  return worn;
}

// The one furthest behind, as long as that takes little of the silver.
void strengthen(Life& life) {
  const auto& pieces = life.player().get<Armoury>().pieces;
  const auto worn = wornPieces(life);
  while (!worn.empty()) {
    const PieceId last = *std::min_element(worn.begin(), worn.end(), [&](PieceId a, PieceId b) {
      return pieces.at(a).level < pieces.at(b).level;
    });
    if (whyNotStrengthen(life.tables(), life.player(), last, life.now())) return;
    if (nextLevel(life.tables(), pieces.at(last))->base * 5 > life.has(AwardType::Silver)) return;
    if (!life.request("equip.strengthen", {{"piece", last}})) return;
  }
}

void mountAlloys(Life& life) {
  for (const PieceId id : wornPieces(life)) {
    for (size_t slot = 0; slot < 3; ++slot) {
      const auto& stock = life.player().get<Armoury>().alloys;
      const auto kind = stock.find(alloyOf(slot));
      if (kind == stock.end() || kind->second.empty()) continue;
      const int best = kind->second.rbegin()->first;
      if (best <= life.player().get<Armoury>().pieces.at(id).alloys[slot]) continue;
      life.request("alloy.mount", {{"piece", id}, {"slot", slot}, {"level", best}});
    }
  }
}

void raiseAlloys(Life& life) {
  for (bool raised = true; raised;) {
    raised = false;
    const auto stock = life.player().get<Armoury>().alloys;
    for (const auto& [kind, levels] : stock) {
      for (const auto& [level, count] : levels) {
        if (whyNotRaise(life.tables(), life.player(), kind, level, false)) continue;
        raised |= life.request("alloy.raise", {{"kind", kind}, {"level", level}});
      }
    }
  }
}

void equip(Life& life) {
  const auto fragments = life.player().get<Armoury>().fragments;
  for (const auto& [kind, count] : fragments) {
    while (!whyNotMerge(life.tables(), life.player(), kind)) {
      if (!life.request("equip.merge", {{"equip", kind}})) break;
    }
  }
  for (const TankId tank : life.player().get<Garage>().formation) {
    if (tank == TankId{}) continue;
    if (bestOutfit(life.tables(), life.player(), tank) !=
        outfitOf(life.tables(), life.player(), tank)) {
      life.request("equip.mount_best", {{"tank", tank}});
    }
  }
  strengthen(life);
  if (!life.isOpen("alloy")) return;
  mountAlloys(life);
  raiseAlloys(life);
  mountAlloys(life);
}

const Habit equipment{"equipment", When::Strengthen, equip};

}  // namespace
