#pragma once

#include <string>

#include "rules/ModuleType.h"
#include "rules/battle/FightRecord.h"

struct DefeatCause {
  std::string line;
  ModuleType remedy = ModuleType::None;  // where the player can mend it at once
};

// Why this side lost. The same fight is tried again and again without one circumstance after the
// other: the one that changes most was the cause.
DefeatCause whyLost(const Tables& tables, const FightRecord& fight, Side loser);
