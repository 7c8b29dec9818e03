#pragma once

#include "rules/AwardEntry.h"
#include "rules/Refusal.h"

// A price that takes a steady player of that level more than a day to earn, or a casual one if it
// is more than half of the diamonds that the player owns. Whatever it is for, the player is asked
// before it is paid: the server finds it, so no purchase can forget to.
bool isLarge(const AwardList& price, int commanderLevel, int64_t diamondsOwned);

// The player hasn't agreed to a large price yet.
constexpr Refusal asksFirst{1009};
