#pragma once

#include "rules/battle/FightRecord.h"

// The white tank of the story comes in fog. It leaves the fights that it loses; only the last one,
// and the one against its copy, end with a wreck.
bool hasWhiteTank(const FightRecord& fight);
bool withdraws(const FightRecord& fight, const Fighter& enemy);
