#pragma once

#include "rules/Ladder.h"

// The gift for a player's first recharge.
struct FirstPay {
  static constexpr const char* table = "first_pay";

  int id = 0;
  AwardList award;

  static FirstPay read(const Record& r) { return {r.id(), r.awards("award")}; }
};

extern const TimedEvent firstPay;
extern const Ladder<FirstPay> firstPayGift;
