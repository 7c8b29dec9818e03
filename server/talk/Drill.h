#pragma once

#include "rules/battle/FightRecord.h"
#include "server/Request.h"

// Sets up a practice fight between two players. Nobody wins or loses anything by it.
FightRecord drillOf(Request& request, PlayerId attacker, PlayerId defender);
