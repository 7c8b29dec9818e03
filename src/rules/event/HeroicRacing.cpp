/*
 * Ties each goal to a cleared checkpoint and adds up the awards of those not cleared.
 */
#include "rules/event/HeroicRacing.h"

#include "rules/campaign/Campaign.h"
#include "rules/event/EventRefusals.h"

const TimedEvent heroicRacing{"heroic_racing"};

const Ladder<RacingGoal> racingGoals{
    {.name = "heroic_racing",
     .event = &heroicRacing,
     .notEarned = goalNotReached,
     .redDot = "heroic_racing"},
    [](const Tables&, const Player& player, const RacingGoal& goal, Time) {
      return Progress{isCleared(player.get<CampaignProgress>(), goal.checkpoint)};
    }};

int64_t diamondsAhead(const Tables& tables, const Player& player) {
  int64_t ahead = 0;
  for (const RacingGoal& goal : tables.of<RacingGoal>()) {
    // Goes by clearing, not claiming: an unclaimed award of a cleared goal adds nothing. Only an
    // award's first entry counts, so there must be one.
    if (!isCleared(player.get<CampaignProgress>(), goal.checkpoint))
      ahead += goal.award.front().num;
  }
  return ahead;
}
