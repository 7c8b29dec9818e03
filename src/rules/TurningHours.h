#pragma once

#include <algorithm>

#include "rules/Time.h"

// The hours at which something begins anew or is paid, by feature: the client looks then.
constexpr int turningHours[] = {0, 4, 5, 7, 8, 12, 14, 20, 21, 22, 23};

// The next of them after this time.
constexpr Time nextTurn(Time time) {
  Time next = time + days(1);
  for (const int hour : turningHours) {
    next = std::min(next, startOfDay(dayOf(time, hour) + 1, hour));
  }
  return next;
}
