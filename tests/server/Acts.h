#pragma once

#include "rules/Tally.h"
#include "server/Request.h"

// So many of an act: in one announcement, or in one for each time.
inline void announceMany(Request& request, Act act, int64_t count) {
  if (hasAmount(act)) return request.announce(act, count);
  for (; count > 0; --count) request.announce(act);
}
