/*
 * Holds the rules of two solo modes, the soul road and the lone hero, which share the stage type
 * and the checks on challenges and daily awards. Progress is the number of the last stage cleared,
 * and it decides both the daily award and which stages are open. For the lone hero, heroOf also
 * picks the tank with the best odds against the next enemy.
 */
#include "rules/modes/Trials.h"

#include <algorithm>
#include <vector>

#include "rules/Holdings.h"
#include "rules/Random.h"
#include "rules/Unlocks.h"
#include "rules/garage/MilitaryRank.h"
#include "rules/garage/Odds.h"
#include "rules/garage/SoulKind.h"
#include "rules/garage/TankStrength.h"

namespace {

constexpr int soulQuality = 3;
// Limits how many tanks heroOf works out the odds for.
constexpr size_t heroesTried = 10;

const Tables::Shared<SideStage> stages{"soul_road_checkpoint", "single_hero_checkpoint"};

}  // namespace

const Table<SideStage>& soulRoadStages(const Tables& tables) {
  return tables.of<SideStage>("soul_road_checkpoint");
}

const Table<SideStage>& loneHeroStages(const Tables& tables) {
  return tables.of<SideStage>("single_hero_checkpoint");
}

AwardList soulRoadDailyAward(const Tables& tables, const Player& player) {
  const SideStage* last = soulRoadStages(tables).find(player.get<SoulRoad>().cleared);
  if (!last) return {};
  const int more = perkOf(tables, player, MilitaryRank::Perk::SoulRoadAward);
  AwardList award = last->dailyAward;
  // The perk counts in thousandths and is rounded up: with 50, an entry of 250 grows by 12.5, so
  // by 13. The entries belong to a copy, and the table's row stays as it is.
  for (AwardEntry& entry : award) entry.num += (entry.num * more + 999) / 1000;
  return award;
}

AwardList loneHeroDailyAward(const Tables& tables, const Player& player) {
  const SideStage* last = loneHeroStages(tables).find(player.get<LoneHero>().cleared);
  return last ? last->dailyAward : AwardList{};
}

AwardEntry drawSoul(const Tables& tables, Random& random) {
  std::vector<int> souls;
  for (const SoulKind& soul : tables.of<SoulKind>()) {
    if (static_cast<int>(soul.quality) == soulQuality) souls.push_back(soul.id);
  }
  return {1, AwardType::WarSoul, random.pick(souls)};
}

// Power narrows the choice to a few tanks, then the odds of a fight alone decide. Without any
// tanks the result is an empty id.
TankId heroOf(const Tables& tables, const Player& player) {
  std::vector<std::pair<int64_t, TankId>> strongest;
  for (const auto& [tank, state] : player.get<Garage>().tanks) {
    // Negated, so that the ascending sort puts the strongest first.
    strongest.emplace_back(-fightPower(attributesOf(tables, player, tank)), tank);
  }
  std::ranges::sort(strongest);
  strongest.resize(std::min(strongest.size(), heroesTried));
  const auto& stages = loneHeroStages(tables);
  const SideStage* next = stages.find(player.get<LoneHero>().cleared + 1);
  const Formation enemy = formationOf(tables.of<Monster>("single_hero_monster"),
                                      (next ? *next : stages.rows().back()).enemies);
  // Once all stages are cleared, the last one serves as the measure.
  TankId best{};
  // Below any odds, so that a tank is chosen even if all of them stand at 0. On equal odds the
  // stronger tank stays, as it was tried earlier.
  double most = -1;
  for (const auto& [power, tank] : strongest) {
    const double odds = oddsOf(tables, formationOf(tables, player, heroAlone(tank)), enemy);
    if (odds > most) best = tank, most = odds;
  }
  return best;
}

// In the middle of the front line, where the enemy's ace stands too.
TankPlaces heroAlone(TankId tank) {
  TankPlaces places{};
  places[1] = tank;
  return places;
}

std::optional<Refusal> whyNotWalkSoulRoad(const Tables& tables, const Player& player, Time) {
  return whyClosed(tables, "soul_road", player);
}

std::optional<Refusal> whyNotBeLoneHero(const Tables& tables, const Player& player, Time) {
  return whyClosed(tables, "single_hero", player);
}

// With 7 stages cleared, 1 to 8 are open: old ones can be fought again, but none can be skipped.
// The stage is checked before the attempts.
std::optional<Refusal> whyNotChallenge(const Tables& tables, const Player& player,
                                       const Trials& trials, const AttemptTerms& terms, int stage,
                                       Time now) {
  if (stage < 1 || stage > trials.cleared + 1) return stageClosed;
  return whyNotUseAttempt(tables, player, trials.attempts, terms, now);
}

// Without a cleared stage there is no row to take an award from, so that comes before the daily
// count.
std::optional<Refusal> whyNotTakeDaily(const Trials& trials, Time now) {
  if (trials.cleared == 0) return noStageCleared;
  if (trials.daily.today(now) > 0) return trialsDailyTaken;
  return std::nullopt;
}
