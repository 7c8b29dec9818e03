#pragma once

#include "rules/Ladder.h"

// Awards for what is recharged while the event runs. Two tables take turns; their rows' keys are
// the sums in yuan.
struct RebateTier {
  int id = 0;
  AwardList award;

  std::string titleIn(const Tables&) const { return "充值" + std::to_string(id) + "元"; }
};

// The ladder that is in force now, or null.
const AnyLadder* rebateNow(const Tables& tables, const Player& player, Time now);
// Yuan recharged while the event runs.
int64_t rechargedFor(const AnyLadder& rebate, const Tables& tables, const Player& player, Time now);
