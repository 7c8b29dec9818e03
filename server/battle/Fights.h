#pragma once

#include "rules/battle/FightRecord.h"
#include "rules/battle/Monster.h"
#include "server/Request.h"

constexpr Refusal fightForgotten{1005};
constexpr Refusal notForSharing{1008};

// What every battle mode does to let a player fight.

FightSide sideOf(Request& request, PlayerId player);
FightSide sideOf(const Table<Monster>& monsters, const EnemySlots& slots, std::string name,
                 int level);

// Gives the fight its seed and fights it out. The fight is kept and answered: "fight" is the record
// and "fightId" its number, by which anybody can watch it again with "fight.watch", and the
// attacker tell others of it with "fight.share".
BattleReport fightOut(Request& request, FightRecord& fight, FightId* number = nullptr);

// The last part of it alone, for a mode that fights several battles at once and shows the last.
FightId showFight(Request& request, const FightRecord& fight);

// In place of request.grant(): the supplies wait until the player claims them with "fight.claim",
// once, or three times over for diamonds. The client's page after the fight offers it.
void offerSupplies(Request& request, FightId fight, const AwardList& awards);
