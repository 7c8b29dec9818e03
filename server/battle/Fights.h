#pragma once

#include "rules/battle/FightRecord.h"
#include "rules/battle/Monster.h"
#include "server/Request.h"

constexpr Refusal fightForgotten{1005};
constexpr Refusal notForSharing{1008};

// Shared by all battle modes.

FightSide sideOf(Request& request, PlayerId player);
FightSide sideOf(const Table<Monster>& monsters, const EnemySlots& slots, std::string name,
                 int level);

// Players choose an enemy by the power that a list shows, and the client sends it along as "power".
// Refuses the request if the enemy is clearly stronger by now, who may have left most tanks out of
// the formation for a while to lure others. It takes the power that the list would show now.
void needAsShown(Request& request, int64_t power);

// How many of a hundred such fights the player wins.
int oddsAgainst(Request& request, const Formation& defender);

// Fights with a new seed, keeps the fight and answers it: "fight" is the record and "fightId" its
// number. All players can watch it with "fight.watch"; the attacker can share it with
// "fight.share". Whoever tells others of it asks for the number here: it is then kept for a month,
// else among the player's last ones.
BattleReport fightOut(Request& request, FightRecord& fight, FightId* number = nullptr);
void keepShared(Request& request, FightId fight);  // for a month, too

// None if the fight wasn't kept, or is too old.
std::optional<FightRecord> findFight(Request& request, FightId number);

// In place of request.grant(): the supplies wait until the player claims them with "fight.claim",
// once, or three times over for diamonds. The client offers it after the fight.
void offerSupplies(Request& request, FightId fight, const AwardList& awards);
