/*
 * Reads the plans and decides whether a player may take one, setting what was recharged in the
 * event's run against what is already invested.
 */
#include "rules/event/Treasury.h"

#include "rules/Holdings.h"
#include "rules/Recharge.h"
#include "rules/Tally.h"
#include "rules/event/EventRefusals.h"

const TimedEvent treasury{"pendrask_treasury", {Act::Recharged}};

TreasuryPlan TreasuryPlan::read(const Record& r) {
  return {.id = r.id(),
          .name = r.text("name"),
          .price = r.integer<int64_t>("cash") * diamondsPerYuan,
          .part = r.integer<int64_t>("num")};
}

// With 1000 diamonds recharged and 300 invested, 700 remain.
int64_t investable(const Player& player, const EventRun& run) {
  return tallyOf(player).since(run, treasury, Act::Recharged) -
         stateOf<PendraskTreasuryModel>(player, run).invested;
}

std::optional<Refusal> whyNotInvest(const Tables& tables, const Player& player,
                                    const TreasuryPlan& plan, Time now) {
  const auto run = treasury.run(tables, player, now);
  if (!run) return eventOver;
  if (stateOf<PendraskTreasuryModel>(player, *run).plans.contains(plan.id)) return planTaken;
  if (investable(player, *run) < plan.price) return notRecharged;
  // Recharged diamonds may have been spent on other things since, so the player must also hold the
  // price now.
  return whyNotPay(player, AwardType::Diamond, plan.price, now);
}
