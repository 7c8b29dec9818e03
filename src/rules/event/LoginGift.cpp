#include "rules/event/LoginGift.h"

#include "rules/Tally.h"
#include "rules/event/EventRefusals.h"

const TimedEvent loginGift{"login_gift", {Act::LoggedIn}};

namespace {

const TimedEvent serverGift{"open_server_gift", {Act::LoggedIn}};
const TimedEvent loginCombat{"login_combat", {Act::LoggedIn}};

auto daysOf(const TimedEvent& event) {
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
