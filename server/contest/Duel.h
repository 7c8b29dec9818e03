#pragma once

#include "rules/battle/FightRecord.h"
#include "rules/contest/Duel.h"
#include "server/Ranking.h"

// Three opponents: weaker, equal, and stronger. Players from the ranking if any fit, otherwise
// made-up ones.
std::vector<DuelOpponent> drawDuels(Request& request, const Ranking& ranking);

// Whether the opponent is still as strong as the player was told, and as hard to beat as the points
// say: both may have grown since.
bool isAsDrawn(Request& request, const DuelOpponent& opponent);

// Gives the opponents drawn before, or new ones if any of them has changed.
std::vector<DuelOpponent> keepDuels(Request& request, const Ranking& ranking,
                                    const std::vector<DuelOpponent>& drawn);

// True if the player wins.
bool fightDuel(Request& request, const DuelOpponent& opponent, BattleType type, int background);
