#pragma once

#include "rules/AwardEntry.h"
#include "rules/Player.h"
#include "rules/Time.h"

// Takes a price from what the player holds, who must have that much.
void take(Player& player, const AwardEntry& price, Time now);
