#pragma once

#include <functional>

#include "rules/FightRecord.h"

// Shows what the chat will read of a fight, and asks whether to tell it.
void askToShare(const FightRecord& fight, bool won, std::function<void()> share);
