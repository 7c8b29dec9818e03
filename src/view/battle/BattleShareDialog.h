#pragma once

#include <functional>

#include "rules/battle/FightRecord.h"
#include "service/Requests.h"

// Shows what the chat will read of a fight, and asks whether to tell it.
void askToShare(const FightRecord& fight, bool won, std::function<void()> share);

PendingReply shareFight(int64_t number);
