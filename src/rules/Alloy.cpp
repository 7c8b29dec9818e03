#include "rules/Alloy.h"

#include "rules/Commander.h"
#include "rules/Tables.h"
#include "rules/Unlocks.h"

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
