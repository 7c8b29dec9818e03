/*
 * Answers questions about alloys: whether goods bring them, whether one can rise a level, and
 * which spare ones would improve the formation's equipment. Nothing here changes the player;
 * betterAlloys only lists moves for the caller to carry out.
 */
#include "rules/garage/Alloy.h"

#include <algorithm>

#include "rules/Commander.h"
#include "rules/Items.h"
#include "rules/Unlocks.h"
#include "rules/data/Tables.h"

bool bringAlloys(const Tables& tables, const AwardEntry& goods) {
  if (goods.type != AwardType::Item) return isAlloy(goods.type);
  const auto& chest = tables.of<ItemModel>().at(ItemId{goods.id});
  const auto isOne = [](const AwardEntry& award) { return isAlloy(award.type); };
  const ItemContent content = contentOf(tables, chest);
  // The first list that isn't empty decides, and every award in it must be an alloy. A chest whose
  // lists are all empty brings none.
  for (const AwardList& awards : {content.certain, content.oneOf, choiceOf(tables, chest)}) {
    if (!awards.empty()) return std::ranges::all_of(awards, isOne);
  }
  return false;
}

// If the next level needs 200 experience and each alloy holds 100, two others are taken in. A
// level without a row gives 0, like the highest one.
int64_t othersToRise(const Tables& tables, int level) {
  const AlloyLevel* row = tables.of<AlloyLevel>().find(level);
  return row ? row->next / row->total : 0;
}

std::optional<Refusal> whyNotRaise(const Tables& tables, const Player& player, AwardType kind,
                                   int level, bool mounted) {
  if (!isOpen(tables, "alloy", player.get<Commander>().level)) return featureClosed;
  const int64_t others = othersToRise(tables, level);
  if (others == 0) return alloyAtItsTop;
  // An alloy in store is itself part of the pile, so it is counted too: with two others needed,
  // three must be in store, but only two if it is mounted.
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
      // Empty places in the formation also hold TankId{}, so without the first test pieces that no
      // tank wears would match them.
      if (piece.tank != TankId{} && std::ranges::find(formation, piece.tank) != formation.end()) {
        worn.emplace_back(piece.alloys[slot], id);
      }
    }
    std::ranges::sort(worn);
    auto next = worn.begin();
    const auto& spare = kind->second;
    // The best spare goes where the worst alloy is, as long as it is strictly better. With 1, 2
    // and 4 worn and 5, 3 and 3 spare, 5 replaces 1, 3 replaces 2, and the 4 stays. Replaced
    // alloys needn't be considered again, since every later one is at least as good.
    for (auto best = spare.rbegin(); best != spare.rend(); ++best) {
      const auto [level, count] = *best;
      for (int64_t i = 0; i < count && next != worn.end() && next->first < level; ++i, ++next) {
        moves.push_back({next->second, slot, level});
      }
    }
  }
  return moves;
}
