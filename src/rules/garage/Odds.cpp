#include "rules/garage/Odds.h"

#include "rules/garage/TankStrength.h"

namespace {

constexpr int64_t mostTimes = 16,
                  stepsToTwice = 128;  // times as strong; steps between one and twice

Formation stronger(Formation formation, int64_t steps) {
  using enum AttributeType;
  for (auto& fighter : formation) {
    if (!fighter) continue;
    for (const auto type : {Attack, Defence, Hp}) {
      fighter->attributes[type] = fighter->attributes[type] * (stepsToTwice + steps) / stepsToTwice;
    }
  }
  return formation;
}

}  // namespace

double oddsOf(const Tables& tables, const Formation& attacker, const Formation& defender,
              int tries) {
  int won = 0;
  for (int luck = 0; luck < tries; ++luck) {
    won += fight(tables, attacker, defender, static_cast<uint64_t>(luck)).winner == Side::Attacker;
  }
  return 100. * won / tries;
}

bool winsMostly(const Tables& tables, const Formation& attacker, const Formation& defender) {
  return oddsOf(tables, attacker, defender) > 50;
}

int64_t powerMissing(const Tables& tables, const Formation& attacker, const Formation& defender) {
  const auto suffices = [&](int64_t steps) {
    return oddsOf(tables, stronger(attacker, steps), defender) >= goodOdds;
  };
  if (suffices(0)) return 0;
  int64_t tooWeak = 0, enough = stepsToTwice * (mostTimes - 1);
  while (enough - tooWeak > 1) {
    const int64_t middle = (tooWeak + enough) / 2;
    (suffices(middle) ? enough : tooWeak) = middle;
  }
  return fightPower(stronger(attacker, enough)) - fightPower(attacker);
}
