#pragma once

#include "server/Request.h"

// Mails what a player earned in events that have ended since they last played. Whatever may begin
// the next run's counts calls it first.
void settleEvents(Request& request, PlayerId player);
