#pragma once

#include "rules/Tally.h"
#include "server/Request.h"

// Announces an act that was done so many times, at once or one by one.
inline void announceMany(Request& request, Act act, int64_t count) {
  if (hasAmount(act)) return request.announce(act, count);
  for (; count > 0; --count) request.announce(act);
}
