/*
 * Turns recharges into awards through four events. The district's sum comes from EventStock, a
 * player's own recharges from the tally, and the places from the entries handed to doyenPlaces.
 * Sums are kept in diamonds while goals are in yuan, so comparing them converts one of the two.
 * The ladders and the shop are local, and two of the ladders are given out as AnyLadder
 * references.
 */
#include "rules/event/RechargeEvents.h"

#include <algorithm>

#include "rules/EventStock.h"
#include "rules/Holdings.h"
#include "rules/Tally.h"
#include "rules/TextValues.h"
#include "rules/event/EventRefusals.h"
#include "rules/event/Milestone.h"

namespace {
// Takes the number from the constant that also sets when claiming begins, so text and rule agree.
const TextValue doyenText{"doyen_days_in_words", inWords(doyenClaimDays)};
}

const TimedEvent allRecharge{"all_recharge", {Act::Recharged}};
const TimedEvent payEveryday{"pay_everyday", {Act::Recharged}};
const TimedEvent rechargeBonus{"recharge_bonus", {Act::Recharged}};
const TimedEvent rechargeDoyen{"recharge_doyen", {Act::Recharged}};

int64_t yuanOfAll(const Player& player, const EventRun& run) {
  // The stock keeps the district's sum in diamonds under the event's name. The division rounds
  // down to whole yuan.
  return player.get<EventStock>().in(run, allRecharge.name()) / diamondsPerYuan;
}

AllRechargeEntity AllRechargeEntity::read(const Record& r) {
  return {.id = r.id(),
          .need = r.integer<int64_t>("num"),
          .forAll = r.awards("all_award"),
          .forRechargers = r.awards("recharge_award")};
}

RechargeDoyenEntity RechargeDoyenEntity::read(const Record& r) {
  return {.id = r.id(), .amount = r.integer<int64_t>("amount"), .award = r.awards("award")};
}

namespace {

bool hasRecharged(const Tables& tables, const Player& player, const TimedEvent& event, Time now) {
  const auto run = event.run(tables, player, now);
  return tallyOf(player).since(run, event, Act::Recharged) > 0;
}

// This type and the next read the same rows of one table. They differ in awardFor, which picks the
// list that their ladder pays.
struct ForAll : AllRechargeEntity {
  static ForAll read(const Record& r) { return {AllRechargeEntity::read(r)}; }
  AwardList awardFor(const Player&) const { return forAll; }
};
struct ForRechargers : AllRechargeEntity {
  static ForRechargers read(const Record& r) { return {AllRechargeEntity::read(r)}; }
  AwardList awardFor(const Player&) const { return forRechargers; }
};

// Measures the district, not the player, for both ladders. Without a run the sum is 0.
Progress progressOf(const Tables& tables, const Player& player, const AllRechargeEntity& row,
                    Time now) {
  const auto run = allRecharge.run(tables, player, now);
  return {run ? yuanOfAll(player, *run) : 0, row.need};
}

const Ladder<ForAll> forAll{{.name = "all_recharge_all", .event = &allRecharge}, progressOf};
const Ladder<ForRechargers> forRechargers{
    {.name = "all_recharge_own", .event = &allRecharge, .notEarned = notRecharged},
    [](const Tables& tables, const Player& player, const ForRechargers& row, Time now) {
      Progress progress = progressOf(tables, player, row, now);
      // The district's sum alone would reach the goal for everybody, so those who recharged
      // nothing themselves are set back to 0.
      if (!hasRecharged(tables, player, allRecharge, now)) progress.have = 0;
      return progress;
    }};

const Ladder<Milestone> packs{
    {.name = "pay_everyday_pack",
     .table = "pay_everyday",
     .claimable = Claimable::Daily,
     .event = &payEveryday,
     .notEarned = notRecharged},
    [](const Tables&, const Player& player, const Milestone& row, Time now) {
      // Looks at today's recharges only, to match the daily claim: yesterday's do not help.
      return Progress{tallyOf(player).today(Act::Recharged, now) / diamondsPerYuan, row.need};
    }};

struct RechargeBonusEntity {
  static constexpr const char* table = "recharge_bonus";
  int id = 0;  // the event's day
  int64_t price = 0, oldPrice = 0;
  AwardList award;
  static RechargeBonusEntity read(const Record& r) {
    return {r.id(), r.integer<int64_t>("price"), r.integer<int64_t>("old_price"),
            r.awards("award")};
  }
};

// One a day, for those who have recharged in these days. Prices are in prestige, whose shop asks
// the former ones or more; for diamonds the open shops ask less.
const Shop bonuses{
    {.name = "recharge_bonus", .title = "七日特惠", .event = &rechargeBonus},
    [](const ShopVisit& visit) {
      std::vector<Offer> offers;
      const auto run = rechargeBonus.run(visit.tables, visit.player, visit.now);
      // The run's first day is 1: if it starts on day 100, day 102 gives 3. Without a run it is 0,
      // which closes the rows numbered from 1 as not yet due.
      const int64_t today = run ? dayOf(visit.now) - dayOf(run->start) + 1 : 0;
      const bool may = hasRecharged(visit.tables, visit.player, rechargeBonus, visit.now);
      for (const auto& row : visit.tables.of<RechargeBonusEntity>()) {
        Offer offer{.id = row.id,
                    .award = row.award,
                    .price = {{row.price, AwardType::Prestige, 0}},
                    .name = "第" + std::to_string(row.id) + "天特惠",
                    .oldPrice = row.oldPrice,
                    .most = 1,
                    .renewal = Renewal::EachRun};
        // Offers of other days stay in the list with their reason: on day 3, row 2 is over and row
        // 4 is still to come. On the day itself, a player who has not recharged is told first what
        // keeps them from paying, and notRecharged only if they could pay.
        if (row.id != today)
          offer.closed = row.id < today ? itsDayIsOver : notItsDay;
        else if (!may)  // nobody recharges for what they couldn't pay then
          offer.closed = whyNotPay(visit.player, offer.price, visit.now).value_or(notRecharged);
        offers.push_back(std::move(offer));
      }
      return offers;
    }};

}  // namespace

// Bound after the ladders above, so that other code can use them without their row types.
const AnyLadder& allRechargeForAll = forAll;
const AnyLadder& allRechargeForRechargers = forRechargers;

std::map<int, Rechargers::Entry> doyenPlaces(const Tables& tables,
                                             std::vector<Rechargers::Entry> entries) {
  std::ranges::sort(entries, [](const auto& a, const auto& b) {
    // The larger sum goes first. Between equal sums, the one reached by the earlier recharge does.
    return a.diamonds != b.diamonds ? a.diamonds > b.diamonds : a.since < b.since;
  });
  std::map<int, Rechargers::Entry> places;
  auto next = entries.begin();
  for (const auto& row : tables.of<RechargeDoyenEntity>()) {
    if (next == entries.end()) break;
    // An entry that falls short of a place is tried again at the next one, and the place stays
    // empty. With places at 1000, 500 and 100 yuan, sums worth 600 and 550 yuan get places 2 and
    // 3. This needs the rows in order of place, with amounts that do not rise.
    if (next->diamonds >= row.amount * diamondsPerYuan) places.emplace(row.id, *next++);
  }
  return places;
}

std::optional<Refusal> whyNotClaimDoyen(const Tables& tables, const Player& player, Time now) {
  const auto run = rechargeDoyen.run(tables, player, now);
  if (!run) return eventOver;
  // Asked before the claim is read, because `won` starts out false: otherwise a player could be
  // told that the goal was missed while recharging still counts.
  if (now < doyenCloses(*run)) return doyenStillOpen;
  const auto& claim = stateOf<DoyenClaim>(player, *run);
  if (claim.claimed) return awardClaimed;
  return claim.won ? std::nullopt : std::optional(goalNotReached);
}
