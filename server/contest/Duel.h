#pragma once

#include "rules/battle/FightRecord.h"
#include "rules/contest/Duel.h"
#include "server/Ranking.h"

// Three opponents: weaker, equal, and stronger. Players from the ranking if any fit, otherwise
// made-up ones.
std::vector<DuelOpponent> drawDuels(Request& request, const Ranking& ranking);

// True if the player wins.
bool fightDuel(Request& request, const DuelOpponent& opponent, BattleType type, int background);
