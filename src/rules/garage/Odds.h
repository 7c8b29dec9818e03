#pragma once

#include "rules/battle/Battle.h"

// How many of a hundred such fights the attacker wins. What power alone says is often wrong:
// classes, skills and rates count as well. All that a player is told of one fight, by client or
// server, comes from these same tries, or two lines would contradict each other.
double oddsOf(const Tables& tables, const Formation& attacker, const Formation& defender);
// By so many tries, for what no player is told.
double oddsOf(const Tables& tables, const Formation& attacker, const Formation& defender,
              int tries);
constexpr double goodOdds = 60;
// Whether the attacker wins more fights than not.
bool winsMostly(const Tables& tables, const Formation& attacker, const Formation& defender);

// By how much the attacker's power must grow for good odds, if all tanks grow alike; 0 if it
// suffices.
int64_t powerMissing(const Tables& tables, const Formation& attacker, const Formation& defender);
