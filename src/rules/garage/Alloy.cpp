#include "rules/garage/Alloy.h"

#include <algorithm>

#include "rules/Commander.h"
#include "rules/Unlocks.h"
#include "rules/data/Tables.h"

int64_t othersToRise(const Tables& tables, int level) {
  const AlloyLevel* row = tables.of<AlloyLevel>().find(level);
  return row ? row->next / row->total : 0;
}

std::optional<Refusal> whyNotRaise(const Tables& tables, const Player& player, AwardType kind,
                                   int level, bool mounted) {
  if (!isOpen(tables, "alloy", player.get<Commander>().level)) return featureClosed;
  const int64_t others = othersToRise(tables, level);
  if (others == 0) return alloyAtItsTop;
  return whyNotPay(player, {{others + !mounted, kind, level}}, 0);
}

std::vector<AlloyMove> betterAlloys(const Player& player) {
  const Armoury& armoury = player.get<Armoury>();
  const auto& formation = player.get<Garage>().formation;
  std::vector<AlloyMove> moves;
  for (size_t slot = 0; slot < OwnedEquip{}.alloys.size(); ++slot) {
    const auto kind = armoury.alloys.find(alloyOf(slot));
    if (kind == armoury.alloys.end()) continue;
    std::vector<std::pair<int, PieceId>> worn;  // the worst alloys first
    for (const auto& [id, piece] : armoury.pieces) {
      if (piece.tank != TankId{} && std::ranges::find(formation, piece.tank) != formation.end()) {
        worn.emplace_back(piece.alloys[slot], id);
      }
    }
    std::ranges::sort(worn);
    auto next = worn.begin();
    const auto& spare = kind->second;
    for (auto best = spare.rbegin(); best != spare.rend(); ++best) {
      const auto [level, count] = *best;
      for (int64_t i = 0; i < count && next != worn.end() && next->first < level; ++i, ++next) {
        moves.push_back({next->second, slot, level});
      }
    }
  }
  return moves;
}
