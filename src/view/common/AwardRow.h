#pragma once

#include "engine/Node.h"
#include "rules/AwardEntry.h"

// Lays the icons of awards side by side around that point, each with its name.
void addAwardRow(Node& parent, Vec2 middle, const AwardList& awards);

// The same without names, from the node's origin to the right, in place of what it showed before.
// More awards than fit are drawn smaller.
void showAwardRow(Node& place, const AwardList& awards, size_t fit = 5);
