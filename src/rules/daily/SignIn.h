#pragma once

#include "rules/AwardEntry.h"
#include "rules/Player.h"
#include "rules/Refusal.h"
#include "rules/Time.h"
#include "rules/data/Record.h"

// What the sign-ins of a month bring: the first one row 1, and so on.
struct SignInAward {
  static constexpr const char* table = "sign_in";
  int id = 0;
  AwardList award;
  static SignInAward read(const Record& r) { return {r.id(), r.awards("award")}; }
};

struct SignIns {
  static constexpr const char* section = "sign_in";
  Period month = 0;  // start of the month that `count` belongs to
  int count = 0;     // sign-ins in that month
  int64_t day = 0;   // of the last sign-in
  void fields(auto& f) { f("month", month), f("count", count), f("day", day); }

  int thisMonth(Time now) const { return month == startOfMonth(now, 0) ? count : 0; }
  bool isDone(Time now) const { return isToday(day, now); }
};

int daysInMonth(Time now);

constexpr Refusal signedInAlready{2706};
