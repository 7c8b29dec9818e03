#pragma once

#include <functional>

#include "rules/AwardEntry.h"
#include "service/Requests.h"

class AnyLadder;

// Shows what the server gave: a claimed reward in the award dialog,
void showAwards(const AwardList& awards);
// the same once something has played, though its screen may have been closed by then; what it
// returns shows them at once;
std::function<void()> showAwardsAfter(float seconds, const AwardList& awards,
                                      std::function<void(const AwardList&)> how = showAwards);
// and what came by the way as toasts.
void toastAwards(const AwardList& awards, bool critical = false);

// Claims a row of a ladder and shows what it gave.
PendingReply claimAward(const AnyLadder& ladder, int row, std::function<void()> done = {});
