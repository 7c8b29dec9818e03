#pragma once

#include <vector>

#include "rules/Notice.h"
#include "rules/mine/Mine.h"

// The commander's notices of a kind, the newest first.
std::vector<std::pair<int64_t, Notice>> noticesOf(NoticeKind kind);

// Whether the player can still take revenge for that raid, or the one that a notice tells of: for a
// day, and once.
bool offersRevenge(const RaidNews& raid);
bool offersRevenge(const Notice& notice);
