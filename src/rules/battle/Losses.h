#pragma once

#include "rules/battle/Battle.h"

// Takes a fight's losses off a formation that goes straight on into the next fight.
void takeLosses(Formation& formation, const BattleReport& report, Side side);
