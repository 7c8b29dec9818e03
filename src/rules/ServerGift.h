#pragma once

#include "rules/Ladder.h"

// Fifteen bags for a role's first days of play.
struct ServerGift {
  static constexpr const char* table = "open_server_gift_bag";

  int id = 0;
  int day = 0;
  AwardList award;

  static constexpr auto order = &ServerGift::day;
  static ServerGift read(const Record& r) {
    return {.id = r.id(), .day = r.integer("day"), .award = r.awards("award")};
  }
};

extern const TimedEvent serverGift;
extern const Ladder<ServerGift> serverGifts;
