#pragma once

#include "rules/Ids.h"
#include "rules/Ladder.h"

// Diamonds for a scene of the campaign, once its last checkpoint has been cleared.
struct RacingGoal {
  static constexpr const char* table = "heroic_racing";

  int id = 0;
  CheckpointId checkpoint{};
  AwardList award;

  static RacingGoal read(const Record& r) {
    return {r.id(), r.integer<CheckpointId>("checkpoint_id"), r.awards("award")};
  }
};

extern const TimedEvent heroicRacing;
extern const Ladder<RacingGoal> racingGoals;

// The diamonds of all goals that are still ahead.
int64_t diamondsAhead(const Tables& tables, const Player& player);
