#include "rules/battle/Odds.h"

double oddsOf(const Tables& tables, const Formation& attacker, const Formation& defender,
              int fights) {
  int won = 0;
  for (int seed = 0; seed < fights; ++seed) {
    won += fight(tables, attacker, defender, static_cast<uint64_t>(seed)).winner == Side::Attacker;
  }
  return 100. * won / fights;
}
