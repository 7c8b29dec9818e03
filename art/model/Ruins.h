#pragma once
#include "model/Model.h"

// What shells and fire left of a house: broken walls with floors hanging in them, and rubble.
void addRuin(Model& m, Vector foot, Vector size, float turn, Colour wall, int seed);
