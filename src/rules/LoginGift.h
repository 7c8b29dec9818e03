#pragma once

#include "rules/Ladder.h"

// An award for each of a role's first seven days of play.
struct LoginGift {
  static constexpr const char* table = "seven_login_award";

  int id = 0;
  int day = 0;
  AwardList award;

  static constexpr auto order = &LoginGift::day;
  static LoginGift read(const Record& record) {
    return {.id = record.id(), .day = record.integer("day"), .award = record.awards("award")};
  }
};

extern const TimedEvent loginGift;
extern const Ladder<LoginGift> loginGifts;
