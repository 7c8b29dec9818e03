/*
 * Builds three ladders of login awards, each with its own event, and fills two texts with the
 * names of the tanks for days 1 and 2. The ladders share one measure: logins counted since the run
 * began, against the row's day. The look at tomorrow uses the same progress.
 */
#include "rules/event/LoginGift.h"

#include <algorithm>

#include "rules/Tally.h"
#include "rules/TankModel.h"
#include "rules/TextValues.h"
#include "rules/event/EventRefusals.h"

const TimedEvent loginGift{"login_gift", {Act::LoggedIn}};

namespace {

// The tank that a day of the first week brings.
TextValue::Tell tankOf(int day) {
  // The tank is looked up only when the tables are handed in; until then the lambda keeps its own
  // copy of the day.
  return [day](const Tables& tables) {
    for (const LoginGift& gift : tables.of<LoginGift>("seven_login_award")) {
      if (gift.day == day) return tables.of<TankModel>().at(TankId{gift.award.front().id}).name;
    }
    throw DataError("nobody gets a tank on day " + std::to_string(day));
  };
}
const TextValue loginTexts[] = {{"login_tank1", tankOf(1)}, {"login_tank2", tankOf(2)}};

const TimedEvent serverGift{"open_server_gift", {Act::LoggedIn}};
const TimedEvent loginCombat{"login_combat", {Act::LoggedIn}};

auto daysOf(const TimedEvent& event) {
  // Keeps a reference to the event, which must outlive the ladder. The events used here are
  // globals.
  return [&event](const Tables& tables, const Player& player, const LoginGift& row, Time now) {
    const auto run = event.run(tables, player, now);
    return Progress{tallyOf(player).since(run, event, Act::LoggedIn), row.day};
  };
}

const Ladder<LoginGift> combatGifts{{.name = "login_combat",
                                     .table = "login_combat",
                                     .event = &loginCombat,
                                     .notEarned = tooFewDays},
                                    daysOf(loginCombat)};

}  // namespace

const Ladder<LoginGift> loginGifts{{.name = "login_gift",
                                    .table = "seven_login_award",
                                    .event = &loginGift,
                                    .notEarned = tooFewDays},
                                   daysOf(loginGift)};

const Ladder<LoginGift> serverGifts{{.name = "open_server_gift",
                                     .table = "open_server_gift_bag",
                                     .event = &serverGift,
                                     .notEarned = tooFewDays},
                                    daysOf(serverGift)};

AwardList loginGiftOfTomorrow(const Tables& tables, const Player& player, Time now) {
  const auto run = loginGift.run(tables, player, now);
  // Tomorrow must fall in the same run. On its last day the second call finds no run or a
  // different one, and nothing is promised.
  if (!run || run != loginGift.run(tables, player, now + days(1))) return {};
  const auto rungs = loginGifts.rungs(tables, player, now);
  // Relies on the rungs being in order of their days: with three logins counted, days 1 to 3 are
  // reached and the award of day 4 is returned.
  const auto next =
      std::ranges::find_if(rungs, [](const Rung& rung) { return !rung.progress.isReached(); });
  return next == rungs.end() ? AwardList{} : loginGifts.awardOf(tables, player, next->id);
}
