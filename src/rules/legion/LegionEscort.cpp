#include "rules/legion/LegionEscort.h"

#include "rules/Commander.h"
#include "rules/data/Tables.h"

template struct SectionOf<Escort>;

EscortGoods EscortGoods::read(const Record& r) {
  return {r.id(), r.text("name"), r.integer("weight"), r.awards("award")};
}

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

std::optional<Refusal> whyNotLoad(const Tables& tables, const Player& player, bool best, Time now) {
  if (const auto no = whyNotSendConvoy(player, now)) return no;
  if (player.get<Escort>().goods == bestGoods(tables).id) return bestGoodsLoaded;
  return whyNotPay(player, AwardType::Diamond, best ? bestGoodsPrice : newGoodsPrice, now);
}
