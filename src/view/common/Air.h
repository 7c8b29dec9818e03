#pragma once

#include "engine/Node.h"

// Life over a painted ground, in its space. It lasts a while after its screen has come up; then the
// screen is at rest, and nothing is drawn.
void letSmokeRise(Node& ground, Vec2 from);
void letDustDrift(Node& ground);
