#include "rules/garage/Odds.h"

#include <algorithm>

#include "rules/garage/TankStrength.h"

namespace {

constexpr int fewTries = 60, allTries = 120;  // the server estimates whole lists of opponents

constexpr int steps = 900, longSteps = 16;  // after the long ones they grow ever shorter
constexpr double mostTimes = 16;            // as strong as the enemy

int victories(const Tables& tables, const Formation& attacker, const Formation& defender, int first,
              int end) {
  int won = 0;
  for (int luck = first; luck < end; ++luck) {
    won += fight(tables, attacker, defender, static_cast<uint64_t>(luck)).winner == Side::Attacker;
  }
  return won;
}

Formation withPower(Formation formation, double power) {
  using enum AttributeType;
  const double times = power / double(fightPower(formation));
  for (auto& fighter : formation) {
    if (!fighter) continue;
    for (const auto type : {Attack, Defence, Hp}) {
      fighter->attributes[type] = int64_t(double(fighter->attributes[type]) * times);
    }
  }
  return formation;
}

}  // namespace

double oddsOf(const Tables& tables, const Formation& attacker, const Formation& defender,
              int tries) {
  return 100. * victories(tables, attacker, defender, 0, tries) / tries;
}

double oddsOf(const Tables& tables, const Formation& attacker, const Formation& defender) {
  const int won = victories(tables, attacker, defender, 0, fewTries);
  if (won == 0) return 0;
  if (won == fewTries) return 100;
  return 100. * (won + victories(tables, attacker, defender, fewTries, allTries)) / allTries;
}

bool winsMostly(const Tables& tables, const Formation& attacker, const Formation& defender) {
  return oddsOf(tables, attacker, defender) > 50;
}

// Walks up after a defeat and down after a victory, so that it stays about where three fights of
// five are won. Where the attacker stands now hardly matters: who grows sees the gap shrink.
int64_t powerMissing(const Tables& tables, const Formation& attacker, const Formation& defender) {
  const auto own = double(fightPower(attacker)), enemy = double(fightPower(defender));
  if (own == 0) return 0;
  const double odds = oddsOf(tables, attacker, defender);
  if (odds >= goodOdds) return 0;
  double power = enemy, sum = 0;
  for (int step = 0; step < steps; ++step) {
    power = std::min(power, enemy * mostTimes);
    if (step >= steps / 3) sum += power;
    const double length = 0.25 * longSteps / std::max(step, longSteps);
    const auto seed = static_cast<uint64_t>(step);
    const bool won =
        fight(tables, withPower(attacker, power), defender, seed).winner == Side::Attacker;
    power *= won ? 1 - 0.4 * length : 1 + 0.6 * length;
  }
  // The two kinds of tries may differ a little. What lacks so much of good odds lacks no trifle.
  const double least = std::max(1., own * (goodOdds - odds) / 2000);
  return int64_t(std::max(least, sum / (steps - steps / 3) - own));
}
