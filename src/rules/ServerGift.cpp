/*
 * Progress towards a bag is the number of logins counted in the player's present run against the
 * row's day, and 0 without a run.
 */
#include "rules/ServerGift.h"

#include "rules/Tally.h"

const TimedEvent serverGift{"open_server_gift", {Act::LoggedIn}};

const Ladder<ServerGift> serverGifts{
    {.name = "open_server_gift", .event = &serverGift, .notEarned = Refusal{2983}},
    [](const Tables& tables, const Player& player, const ServerGift& row, Time now) {
      const auto run = serverGift.run(tables, player, now);
      return Progress{run ? tallyOf(player).since(*run, serverGift, Act::LoggedIn) : 0, row.day};
    }};
