#pragma once

#include "rules/AwardEntry.h"
#include "rules/EachRun.h"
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

struct SignInMonth {
  Period run = 0;
  int count = 0;
  void fields(auto& f) { f("month", run), f("count", count); }
};

int daysInMonth(Time now);

struct SignIns {
  static constexpr const char* section = "sign_in";
  EachRun<SignInMonth> months;
  DayNumber day;  // of the last sign-in
  void fields(auto& f) { months.fields(f), f("day", day); }

  int thisMonth(Time now) const { return months.in(startOfMonth(now)).count; }
  // A clock that was ahead may have let somebody sign in once more than the month has days.
  bool isDone(Time now) const { return isToday(day, now) || thisMonth(now) >= daysInMonth(now); }
};

constexpr Refusal signedInAlready{2706};
