#include "rules/event/RechargeEvents.h"
#include "rules/Tally.h"

#include <algorithm>

#include "rules/EventStock.h"
#include "rules/Ranking.h"
#include "rules/event/EventRefusals.h"
#include "rules/event/MilitarySupply.h"
#include "rules/event/SalesEvents.h"
#include "rules/event/Treasury.h"
#include "server/Mail.h"
#include "server/Offer.h"

namespace {

constexpr int treasuryMail = 6084;

// Events depend on the district: the player's own one counts.
void countRecharge(Request& request, const Deed& deed) {
  const Tables& tables = request.tables();
  const Time now = request.now();
  if (const auto run = allRecharge.run(tables, request.district(), now)) {
    request.district().edit<EventStock>().add(*run, allRecharge.name(), deed.count);
    request.player(deed.player).edit<EventStock>() = request.district().get<EventStock>();
  }
  const auto run = rechargeDoyen.run(tables, request.district(), now);
  if (!run || now >= doyenCloses(*run)) return;
  auto& rechargers = request.district().edit<Rechargers>();
  if (rechargers.run != run->start) rechargers = {.run = run->start};
  auto own = std::ranges::find(rechargers.entries, deed.player, &Rechargers::Entry::player);
  if (own == rechargers.entries.end()) {
    own = rechargers.entries.insert(own, {.player = deed.player});
  }
  own->diamonds += deed.count;
  own->since = ++rechargers.recharges;
}

const ActListener recharges{[](Request& request, const Deed& deed) {
  if (deed.act == Act::Recharged) countRecharge(request, deed);
}};

std::map<int, Rechargers::Entry> places(Request& request, const EventRun& run) {
  const auto& rechargers = request.district().get<Rechargers>();
  if (rechargers.run != run.start) return {};
  return doyenPlaces(request.tables(), rechargers.entries);
}

Outcome listDoyens(Request& request) {
  const auto run = rechargeDoyen.run(request.tables(), request.player(), request.now());
  if (!run) return eventOver;
  std::vector<RankRow> rows;
  const auto& rechargers = request.district().get<Rechargers>();
  if (rechargers.run == run->start) {
    const auto own =
        std::ranges::find(rechargers.entries, request.playerId(), &Rechargers::Entry::player);
    if (own != rechargers.entries.end()) request.answer("own", own->diamonds / diamondsPerYuan);
  }
  for (const auto& [place, entry] : places(request, *run)) {
    const auto& commander = request.player(entry.player).get<Commander>();
    rows.push_back({place, entry.player, commander.name, commander.head, commander.level,
                    entry.diamonds / diamondsPerYuan});
  }
  request.answer("rows", rows);
  return done;
}

Outcome claimDoyen(Request& request) {
  const auto run = rechargeDoyen.run(request.tables(), request.player(), request.now());
  if (!run) return eventOver;
  if (request.now() < doyenCloses(*run)) return doyenStillOpen;
  if (stateOf<DoyenClaim>(request.player(), *run).claimed) return awardClaimed;
  for (const auto& [place, entry] : places(request, *run)) {
    if (entry.player != request.playerId()) continue;
    editState<DoyenClaim>(request.player(), *run).claimed = true;
    request.grant(request.tables().of<RechargeDoyenEntity>().at(place).award);
    return done;
  }
  return goalNotReached;
}

// Once the places are settled those who hold one are told, since they lose an award that they don't
// claim.
const Upkeep winners{[](Request& request) {
  const auto run = rechargeDoyen.run(request.tables(), request.player(), request.now());
  if (!run || request.now() < doyenCloses(*run)) return;
  if (stateOf<DoyenClaim>(request.player(), *run).settled) return;
  if (tallyOf(request.player()).since(*run, rechargeDoyen, Act::Recharged) == 0) return;
  auto& claim = editState<DoyenClaim>(request.player(), *run);
  claim.settled = true;
  const auto all = places(request, *run);
  claim.won = std::ranges::any_of(
      all, [&](const auto& entry) { return entry.second.player == request.playerId(); });
}};

Outcome invest(Request& request) {
  Player& player = request.player();
  const auto run = treasury.run(request.tables(), player, request.now());
  if (!run) return eventOver;
  const TreasuryPlan* plan = request.tables().of<TreasuryPlan>().find(request.arg<int>("plan"));
  if (!plan) return notUnderstood;
  if (stateOf<PendraskTreasuryModel>(player, *run).plans.contains(plan->id)) return planTaken;
  if (investable(player, *run) < plan->price) return notRecharged;
  if (const Outcome no = request.pay(AwardType::Diamond, plan->price)) return no;
  auto& own = player.edit<PendraskTreasuryModel>();
  if (own.run != run->start) {
    own.former = std::move(own.plans);
    own.plans.clear();
    own.run = run->start, own.invested = 0;
  }
  own.invested += plan->price;
  own.plans[plan->id] = {.paid = dayOf(request.now()), .parts = 1};
  request.grant({{plan->part, AwardType::Diamond, 0}});
  return done;
}

// Pays the instalments that have fallen due since the last visit.
void payParts(Request& request) {
  const int64_t today = dayOf(request.now());
  const auto& own = request.player().get<PendraskTreasuryModel>();
  const auto isDue = [&](const auto& plan) {
    return plan.second.parts < treasuryParts && plan.second.paid < today;
  };
  if (std::ranges::none_of(own.plans, isDue) && std::ranges::none_of(own.former, isDue)) return;
  auto& model = request.player().edit<PendraskTreasuryModel>();
  for (auto* plans : {&model.plans, &model.former}) {
    for (auto& [id, plan] : *plans) {
      const auto parts = int(std::min<int64_t>(today - plan.paid, treasuryParts - plan.parts));
      if (parts <= 0) continue;
      const auto& terms = request.tables().of<TreasuryPlan>().at(id);
      plan.parts += parts, plan.paid = today;
      post(request, request.playerId(), treasuryMail,
           {terms.name, std::to_string(plan.parts), std::to_string(treasuryParts)},
           {{parts * terms.part, AwardType::Diamond, 0}});
    }
  }
}
const Upkeep parts{payParts};

const Feature events{{"recharge_doyen.list", listDoyens},
                     {"recharge_doyen.claim", claimDoyen},
                     {"treasury.invest", invest}};

// The stock is shared by the whole district.
const ShopKeeper tankSale{
    "limit_time_sale", [](Request& request, const Offer& offer, int64_t count) -> Outcome {
      const auto run = limitSale.run(request.tables(), request.district(), request.now());
      if (!run) return eventOver;
      const auto& row = request.tables().of<LimitSaleOffer>().at(offer.id);
      auto& stock = request.district().edit<EventStock>();
      if (stock.in(*run, row.stock()) + count > row.total) return outOfStock;
      stock.add(*run, row.stock(), count);
      return done;
    }};

// Campaign fights may drop supply points.
const ActListener drops{[](Request& request, const Deed& deed) {
  if (deed.act != Act::FoughtCheckpoint ||
      !militarySupply.run(request.tables(), request.player(deed.player), request.now())) {
    return;
  }
  for (const SupplyDrop& drop : request.tables().of<SupplyDrop>()) {
    if (deed.what < drop.first || deed.what > drop.last) continue;
    int64_t points = 0;
    for (int64_t fight = 0; fight < deed.count; ++fight) {
      if (request.random().between(1, 100) <= drop.percent) points += drop.points;
    }
    request.grant({{points, AwardType::SupplyPoint, 0}});
  }
}};

}  // namespace
