#pragma once

#include "rules/battle/Battle.h"

// Leaves a formation as it came out of a fight, for those who go straight on into the next one.
void takeLosses(Formation& formation, const BattleReport& report, Side side);
