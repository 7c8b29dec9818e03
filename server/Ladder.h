#pragma once

#include "server/Request.h"

// Mails unclaimed awards of events that have ended since the player's last visit. Must be called
// before anything is counted for the next run of an event.
void settleEvents(Request& request, PlayerId player);
