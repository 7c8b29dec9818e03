#pragma once
#include "model/Model.h"
#include "model/TankHulls.h"

inline const Material kTrack = metal({92, 84, 74}, 0.35f),  // bare, worn steel
    kOpening = paint({16, 17, 18}, 0.1f);                   // too deep to see into

// Tracks, wheels and what carries them. The hull is in its place, with x forward.
void addRunningGear(Model& m, const Tracks& tracks, int wheels, const Material& coat);
