#pragma once

#include "rules/battle/FightRecord.h"
#include "rules/contest/Duel.h"
#include "server/Ranking.h"

// Three opponents: weaker, a match, and stronger. Where somebody of the ranking fits, it is them.
std::vector<DuelOpponent> drawDuels(Request& request, const Ranking& ranking);

// Lets the player fight one of them; true for a win.
bool fightDuel(Request& request, const DuelOpponent& opponent, BattleType type, int background);
