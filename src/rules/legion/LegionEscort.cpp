/*
 * Decides whether a player may send a convoy, rob one or change its goods. Loading builds on the
 * check for sending, so goods can't be swapped while a convoy is on the road or once the day's
 * escorts are used up.
 */
#include "rules/legion/LegionEscort.h"

#include <algorithm>

#include "rules/Commander.h"
#include "rules/TextValues.h"
#include "rules/data/Tables.h"

template struct SectionOf<Escort>;

namespace {
const TextValue escortText{"escorts", escortsADay};
}

EscortGoods EscortGoods::read(const Record& r) {
  return {r.id(), r.text("name"), r.integer("weight"), r.awards("award")};
}

// Takes the last row as the best, so the table must not be empty and its order matters.
const EscortGoods& bestGoods(const Tables& tables) {
  return tables.of<EscortGoods>().rows().back();
}

std::optional<Refusal> whyNotSendConvoy(const Player& player, Time now) {
  const auto& escort = player.get<Escort>();
  if (!inLegion(player)) return notInLegion;
  if (escort.isOnRoad()) return convoyOnRoad;
  if (escort.sent.today(now) >= escortsADay) return noEscortsLeft;
  return std::nullopt;
}

std::optional<Refusal> whyNotRob(const Player& player, Time now) {
  if (!inLegion(player)) return notInLegion;
  if (player.get<Escort>().robberies.today(now) >= robberiesADay) return noRobberiesLeft;
  return std::nullopt;
}

bool mayDrawBetterGoods(const Tables& tables, const Player& player) {
  const auto& goods = tables.of<EscortGoods>();
  const int loaded = player.get<Escort>().goods;
  // The number of the first award is the measure of worth, so rows must begin with comparable
  // awards. Nothing loaded counts as 0.
  const int64_t worth = loaded ? goods.at(loaded).award.front().num : 0;
  return std::ranges::any_of(goods, [worth](const EscortGoods& other) {
    return other.weight > 0 && other.award.front().num > worth;
  });
}

std::optional<Refusal> whyNotLoad(const Tables& tables, const Player& player, bool best, Time now) {
  if (const auto no = whyNotSendConvoy(player, now)) return no;
  if (player.get<Escort>().goods == bestGoods(tables).id) return bestGoodsLoaded;
  // Only a draw is refused here; the best goods can still be bought.
  if (!best && !mayDrawBetterGoods(tables, player)) return bestGoodsLoaded;
  return whyNotPay(player, AwardType::Diamond, best ? bestGoodsPrice : newGoodsPrice, now);
}
