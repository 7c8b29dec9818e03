#pragma once

#include <optional>

#include "rules/Attempts.h"
#include "rules/Player.h"
#include "rules/Refusal.h"
#include "rules/Time.h"
#include "rules/battle/Battle.h"

// The world boss is awake from noon to ten in the evening. It can't be destroyed: what counts is
// the damage that a player does to it in a day.

struct WorldBoss {
  static constexpr const char* section = "world_boss";

  Attempts attempts;
  DailyCount boosts;
  DayNumber announced;  // the last day on which the player was told that it is awake
  void fields(auto& f) { f("attempts", attempts), f("boosts", boosts), f("announced", announced); }
};
extern template struct SectionOf<WorldBoss>;

constexpr int bossWakes = 12, bossSleeps = 22;
std::optional<Refusal> whyNotMeetBoss(const Tables& tables, const Player& player, Time now);
constexpr AttemptTerms bossTerms{.free = 3, .price = 10, .whyNotNow = whyNotMeetBoss};

inline int bossFightsLeft(const Player& player, Time now) {
  return player.get<WorldBoss>().attempts.left(bossTerms, now);
}

inline bool isBossAwake(Time now) {
  return hourOf(now) >= bossWakes && hourOf(now) < bossSleeps;
}
// The time until it wakes or falls asleep.
Time bossWait(Time now);

// The boss is another tank each day.
TankId bossTank(Time now);
Formation bossFormation(const Tables& tables, int level, Time now);

// A boost lasts for the day.
constexpr int mostBossBoosts = 5, bossBoostStep = 10;  // per cent of attack
constexpr int64_t bossBoostPrice = 20;                 // diamonds
int bossBoost(const Player& player, Time now);         // in per cent
void boost(Formation& formation, int percent);

constexpr Refusal bossSleepsNow{4101};
constexpr Refusal bossBoostsComplete{4102};

std::optional<Refusal> whyNotFightBoss(const Tables& tables, const Player& player, Time now);
std::optional<Refusal> whyNotBoostAtBoss(const Tables& tables, const Player& player, Time now);
