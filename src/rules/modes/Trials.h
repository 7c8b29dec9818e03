#pragma once

#include <optional>

#include "rules/Attempts.h"
#include "rules/Holdings.h"
#include "rules/battle/SideStage.h"

class Random;

// Two ladders of stages that pay war souls: the soul road for the formation, the lone hero for one
// tank alone. The next stage and all cleared ones can be challenged; every hundredth victory brings
// a good soul.
struct Trials {
  Attempts attempts;
  int cleared = 0;  // stages
  int wins = 0;
  DailyCount daily;

  void fields(auto& f) {
    f("attempts", attempts), f("cleared", cleared), f("wins", wins), f("daily", daily);
  }
};

struct SoulRoad : Trials {
  static constexpr const char* section = "soulRoad";
};

struct LoneHero : Trials {
  static constexpr const char* section = "singleHero";
};

std::optional<Refusal> whyNotWalkSoulRoad(const Tables& tables, const Player& player, Time now);
std::optional<Refusal> whyNotBeLoneHero(const Tables& tables, const Player& player, Time now);
constexpr AttemptTerms soulRoadTerms{.free = 10, .price = 5, .whyNotNow = whyNotWalkSoulRoad};
constexpr AttemptTerms loneHeroTerms{.free = 10, .price = 5, .whyNotNow = whyNotBeLoneHero};
constexpr int winsToSoul = 100;

const Table<SideStage>& soulRoadStages(const Tables& tables);
const Table<SideStage>& loneHeroStages(const Tables& tables);

// The award of the last stage cleared; empty before the first. A military rank may add to the soul
// road's.
AwardList soulRoadDailyAward(const Tables& tables, const Player& player);
AwardList loneHeroDailyAward(const Tables& tables, const Player& player);
// Each hundredth victory brings one.
AwardEntry drawSoul(const Tables& tables, Random& random);

// Of the strongest tanks the one that will most probably win the next stage.
TankId heroOf(const Tables& tables, const Player& player);
TankPlaces heroAlone(TankId tank);

constexpr Refusal stageClosed{2641};
constexpr Refusal trialsDailyTaken{2642};
constexpr Refusal noStageCleared{2643};

std::optional<Refusal> whyNotChallenge(const Tables& tables, const Player& player,
                                       const Trials& trials, const AttemptTerms& terms, int stage,
                                       Time now);
std::optional<Refusal> whyNotTakeDaily(const Trials& trials, Time now);
