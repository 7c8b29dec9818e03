#pragma once

#include "rules/TimedEvent.h"
#include "server/Request.h"

// Mails unclaimed awards of events that have ended since the player's last visit. Must be called
// before anything is counted for the next run of an event.
void settleEvents(Request& request, PlayerId player);

// What a player has earned in an event without a ladder and not taken when its run ended. It is
// mailed like what is left on a ladder:
//   const Leftover merges{energyGathering, mergesReady};
class Leftover {
 public:
  using Find = AwardList (*)(Request& request, const Player& player, const EventRun& run);
  Leftover(const TimedEvent& event, Find find);
};
