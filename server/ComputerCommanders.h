#pragma once

#include "server/Request.h"

// Some 200 ordinary players without an account keep each district alive: arena, legions, mines and
// profiles need no special case for them. They come with the district's first commander, differ in
// pace and care, and grow only on days with a login. Mails don't reach them.

bool isComputer(Request& request, PlayerId id);
bool isOwnComputer(Request& request, PlayerId id);  // of this district; loads nobody

// The district's computer commanders, by level, the highest first.
std::vector<PlayerId> computerCommanders(Request& request);

// A computer commander's whole state takes much longer: it must be loaded, and grow.
int levelOfComputer(Request& request, PlayerId id);
Commander computerCard(Request& request, PlayerId id);  // only name, head and level

// Draws `count` different ones whose levels are near this one.
std::vector<PlayerId> computersNear(Request& request, int level, size_t count);

// Creates the state of a computer commander on first use, and lets it grow. Only Request calls it.
void growIfComputer(Request& request, PlayerId id, Player& player);
