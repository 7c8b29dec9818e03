#pragma once

#include "rules/AwardEntry.h"

// Tells the player what an award, or anything that an entry can name, is.
void openTip(const AwardEntry& award);
