#pragma once

#include "rules/AwardEntry.h"
#include "rules/Refusal.h"

// A price that takes a steady player of that level more than a day to earn. Whatever it is for, the
// player is asked before it is paid: the server finds it, so no purchase can forget to.
bool isLarge(const AwardList& price, int commanderLevel);

// The player hasn't agreed to a large price yet.
constexpr Refusal asksFirst{1009};
