#include "rules/event/RechargeEvents.h"

#include <algorithm>

#include "rules/EventStock.h"
#include "rules/Ranking.h"
#include "rules/Tally.h"
#include "rules/event/EventRefusals.h"
#include "server/Request.h"

namespace {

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
  auto& rechargers = editState<Rechargers>(request.district(), *run);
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
  return doyenPlaces(request.tables(), stateOf<Rechargers>(request.district(), run).entries);
}

Outcome listDoyens(Request& request) {
  const auto run = rechargeDoyen.run(request.tables(), request.player(), request.now());
  if (!run) return eventOver;
  std::vector<RankRow> rows;
  const auto& entries = stateOf<Rechargers>(request.district(), *run).entries;
  const auto own = std::ranges::find(entries, request.playerId(), &Rechargers::Entry::player);
  if (own != entries.end()) request.answer("own", own->diamonds / diamondsPerYuan);
  for (const auto& [place, entry] : places(request, *run)) {
    const auto& commander = request.player(entry.player).get<Commander>();
    rows.push_back({place, entry.player, commander.name, commander.head, commander.level,
                    entry.diamonds / diamondsPerYuan});
  }
  request.answer("rows", rows);
  return done;
}

Outcome claimDoyen(Request& request) {
  if (const Outcome no = whyNotClaimDoyen(request.tables(), request.player(), request.now()))
    return no;
  const EventRun run = rechargeDoyen.run(request.tables(), request.player(), request.now()).value();
  for (const auto& [place, entry] : places(request, run)) {
    if (entry.player != request.playerId()) continue;
    editState<DoyenClaim>(request.player(), run).claimed = true;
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

const Feature doyens{{"recharge_doyen.list", listDoyens}, {"recharge_doyen.claim", claimDoyen}};

}  // namespace
