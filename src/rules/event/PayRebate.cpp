/*
 * Chooses which of two rebate tables is in force and measures the yuan recharged in its run
 * against its tiers. Each table has its own event, row type and ladder. Callers get the ladder as
 * an AnyLadder, and rechargedFor finds the event again through its terms.
 */
#include "rules/event/PayRebate.h"

#include "rules/Tally.h"
#include "rules/event/EventRefusals.h"
#include "rules/event/RechargeEvents.h"

namespace {

// The two tiers have the same fields but are separate types, because a row type names its table.
struct OlderTier : RebateTier {
  static constexpr const char* table = "pay_rebate";
  static OlderTier read(const Record& r) { return {{r.id(), r.awards("award")}}; }
};
struct NewerTier : RebateTier {
  static constexpr const char* table = "pay_rebate_new";
  static NewerTier read(const Record& r) { return {{r.id(), r.awards("award")}}; }
};

int64_t recharged(const TimedEvent& event, const Tables& tables, const Player& player, Time now) {
  const auto run = event.run(tables, player, now);
  // The tally counts diamonds. The division drops any part of a yuan.
  return tallyOf(player).since(run, event, Act::Recharged) / diamondsPerYuan;
}

const TimedEvent older{OlderTier::table, {Act::Recharged}};
const TimedEvent newer{NewerTier::table, {Act::Recharged}};

template <class Tier>
Ladder<Tier> ladderOf(const TimedEvent& event) {
  return {{.name = Tier::table, .event = &event, .notEarned = notRecharged},
          [&event](const Tables& tables, const Player& player, const Tier& tier, Time now) {
            return Progress{recharged(event, tables, player, now), tier.id};
          }};
}
const Ladder<OlderTier> olderTiers = ladderOf<OlderTier>(older);
const Ladder<NewerTier> newerTiers = ladderOf<NewerTier>(newer);

}  // namespace

const AnyLadder* rebateNow(const Tables& tables, const Player& player, Time now) {
  // The newer table goes first if both events run at once.
  if (newer.run(tables, player, now)) return &newerTiers;
  return older.run(tables, player, now) ? &olderTiers : nullptr;
}

int64_t rechargedFor(const AnyLadder& rebate, const Tables& tables, const Player& player,
                     Time now) {
  // The ladder must have an event, as those from rebateNow do. Check that result for null before
  // passing it on.
  return recharged(*rebate.terms().event, tables, player, now);
}
