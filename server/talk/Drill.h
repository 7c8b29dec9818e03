#pragma once

#include "rules/battle/FightRecord.h"
#include "server/Request.h"

// A fight between two players that costs and brings nothing, before it is fought.
FightRecord drillOf(Request& request, PlayerId attacker, PlayerId defender);
