#pragma once

#include "engine/Node.h"
#include "rules/AwardEntry.h"

// Lays the icons of awards side by side around that point, each with its name.
void addAwardRow(Node& parent, Vec2 middle, const AwardList& awards);
