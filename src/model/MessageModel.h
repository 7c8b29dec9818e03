#pragma once

#include <vector>

#include "rules/Notice.h"

// The commander's notices of a kind, the newest first.
std::vector<std::pair<int64_t, Notice>> noticesOf(NoticeKind kind);

// Whether the player can still take revenge for the raid that it tells of: for a day, and once.
bool offersRevenge(const Notice& notice);
