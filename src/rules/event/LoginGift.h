#pragma once

#include "rules/Ladder.h"

// An award for each day on which the player logs in while an event runs.
struct LoginGift {
  int id = 0;
  int day = 0;
  AwardList award;

  static constexpr auto order = &LoginGift::day;
  static LoginGift read(const Record& record) {
    return {.id = record.id(), .day = record.integer("day"), .award = record.awards("award")};
  }
};

extern const TimedEvent loginGift;
extern const Ladder<LoginGift> loginGifts;   // a role's first seven days
extern const Ladder<LoginGift> serverGifts;  // its first fifteen

// What logging in on the next day brings; empty if all days are done or the event ends before.
AwardList loginGiftOfTomorrow(const Tables& tables, const Player& player, Time now);
