#pragma once

#include "rules/battle/Battle.h"

// How many of a hundred such fights the attacker wins, after so many of them. Power alone says
// little: penetration, morale, skills and places decide as well.
double oddsOf(const Tables& tables, const Formation& attacker, const Formation& defender,
              int fights);
