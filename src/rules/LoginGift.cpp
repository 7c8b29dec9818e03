/*
 * Measures each gift by the LoggedIn tally since the event's current run began, against the row's
 * `day`; outside a run the progress is 0.
 */
#include "rules/LoginGift.h"

#include "rules/Tally.h"

const TimedEvent loginGift{"login_gift", {Act::LoggedIn}};

const Ladder<LoginGift> loginGifts{
    {.name = "login_gift", .event = &loginGift, .notEarned = Refusal{2983}},
    [](const Tables& tables, const Player& player, const LoginGift& row, Time now) {
      const auto run = loginGift.run(tables, player, now);
      return Progress{run ? tallyOf(player).since(*run, loginGift, Act::LoggedIn) : 0, row.day};
    }};
