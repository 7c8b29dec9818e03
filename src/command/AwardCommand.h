#pragma once

#include "rules/AwardEntry.h"

// Shows what the server gave: a claimed reward in the award dialog,
void showAwards(const AwardList& awards);
// and what came by the way as toasts.
void toastAwards(const AwardList& awards, bool critical = false);
