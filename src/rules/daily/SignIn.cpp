#include "rules/daily/SignIn.h"

#include "rules/TimedEvent.h"

namespace {
// Always open, and found in the list of events.
const TimedEvent signIns{"sign_in"};
}  // namespace

int daysInMonth(Time now) {
  const Time first = startOfMonth(now, 0);
  return int(dayOf(startOfMonth(first + days(32), 0)) - dayOf(first));
}
