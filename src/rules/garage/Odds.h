#pragma once

#include "rules/battle/Battle.h"

// Whether the attacker wins more fights than not. What power alone says is often wrong: classes,
// skills and rates count as well.
bool winsMostly(const Tables& tables, const Formation& attacker, const Formation& defender);

// By how much the attacker's power must grow for that, if all tanks grow alike; 0 if it suffices.
int64_t powerMissing(const Tables& tables, const Formation& attacker, const Formation& defender);
