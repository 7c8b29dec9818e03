/*
 * Finds where a month starts by the game's day, and moves back what a fast clock noted.
 */
#include "rules/Time.h"

#include <algorithm>
#include <chrono>

Time startOfMonth(Time time, int hour) {
  using namespace std::chrono;
  const year_month_day date{sys_days{std::chrono::days{dayOf(time, hour)}}};
  const sys_days first = date.year() / date.month() / 1;
  return startOfDay(first.time_since_epoch().count(), hour);
}

bool SetBack::mend(Time& time) const {
  if (time <= at + smallCorrection) return false;
  // With at = 1000 and by = 300, 1100 becomes 800, and 1500 becomes 1000, as nothing noted may
  // stay later than `at`.
  time = std::min(at, time - by);
  return true;
}

bool SetBack::mend(Deadline& deadline) const {
  if (deadline.set <= at + smallCorrection) return false;
  // Both times move by the same amount, so the length stays: with at = 1000 and by = 300, a
  // deadline set at 1500 for 2100 becomes one set at 1000 for 1600.
  const Time back = std::max(by, deadline.set - at);
  deadline.time -= back;
  deadline.set -= back;
  return true;
}
