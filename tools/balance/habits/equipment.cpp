/*
 * Merges fragments into pieces, mounts the better pieces on the formation part by part,
 * strengthens what is worn and then sees to the alloys. The order matters: merged pieces are
 * candidates for mounting, and silver for levels goes to the pieces that are worn after it. The
 * steps work together through the player's armoury, which they read again as requests change it.
 */
#include "rules/garage/Equipment.h"

#include <algorithm>

#include "rules/EquipKind.h"
#include "rules/data/Tables.h"
#include "rules/garage/Alloy.h"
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

// The best piece that no tank of the formation wears, on the one that has the worst. What counts is
// the kind: decomposing the old piece gives back most of the silver that it took.
bool mountBetter(Life& life, EquipPartType part) {
  const auto& kinds = life.tables().of<EquipKind>();
  const auto& formation = life.player().get<Garage>().formation;
  std::map<TankId, int64_t> worn;
  for (const TankId tank : formation) {
    // Zero stands for a tank that wears nothing of this part, which makes it the worst and the
    // first to be served.
    if (tank != TankId{}) worn[tank] = 0;
  }
  PieceId best{};
  int64_t most = 0;
  for (const auto& [id, piece] : life.player().get<Armoury>().pieces) {
    const EquipKind& kind = kinds.at(piece.kind);
    if (kind.part != part) continue;
    // Only tanks of the formation are keys here, so a piece on any other tank counts as free, just
    // like one on no tank.
    if (const auto wearer = worn.find(piece.tank); wearer != worn.end()) {
      wearer->second = kind.initial;
    } else if (kind.initial > most) {
      best = id;
      most = kind.initial;
    }
  }
  const auto worst = std::min_element(
      worn.begin(), worn.end(), [](const auto& a, const auto& b) { return a.second < b.second; });
  // Only a strictly better kind is mounted, otherwise equip would swap equal pieces without end.
  // With 0, 30 and 50 worn and 60 and 40 free, the 60 goes to the tank with nothing, the 40
  // replaces the 30, and the 30 then beats nobody.
  if (worst == worn.end() || most <= worst->second) return false;
  return life.request("equip.mount", {{"piece", best}, {"tank", worst->first}});
}

// The one furthest behind, as long as that takes little of the silver.
void strengthen(Life& life) {
  const auto& pieces = life.player().get<Armoury>().pieces;
  const auto worn = wornPieces(life);
  while (!worn.empty()) {
    const PieceId last = *std::min_element(worn.begin(), worn.end(), [&](PieceId a, PieceId b) {
      return pieces.at(a).level < pieces.at(b).level;
    });
    // When the piece furthest behind cannot be strengthened the whole round ends; the others do
    // not overtake it.
    if (whyNotStrengthen(life.tables(), life.player(), last, life.now())) return;
    // The price may be a fifth of the silver at most: a level for 2,000 needs 10,000 in hand.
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
      // Levels are the keys in ascending order, so the last one is the highest in stock. It is
      // mounted only if it is above the level already in the slot.
      const int best = kind->second.rbegin()->first;
      if (best <= life.player().get<Armoury>().pieces.at(id).alloys[slot]) continue;
      life.request("alloy.mount", {{"piece", id}, {"slot", slot}, {"level", best}});
    }
  }
}

void raiseAlloys(Life& life) {
  for (bool raised = true; raised;) {
    raised = false;
    // A copy, because each raise changes the stock that is being walked through. Alloys gained in
    // one pass are seen in the next, and a pass without a successful raise is the last.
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
  // A copy here as well, since merging uses up fragments during the loop.
  const auto fragments = life.player().get<Armoury>().fragments;
  for (const auto& [kind, count] : fragments) {
    while (!whyNotMerge(life.tables(), life.player(), kind)) {
      if (!life.request("equip.merge", {{"equip", kind}})) break;
    }
  }
  for (const auto part :
       {EquipPartType::Gun, EquipPartType::Shell, EquipPartType::Armour, EquipPartType::Engine}) {
    while (mountBetter(life, part)) {
    }
  }
  strengthen(life);
  if (!life.isOpen("alloy")) return;
  mountAlloys(life);
  raiseAlloys(life);
  // Once more, for the higher alloys that raising has just made.
  mountAlloys(life);
}

const Habit equipment{"equipment", When::Strengthen, equip};

}  // namespace
