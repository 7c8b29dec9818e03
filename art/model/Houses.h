#pragma once
#include <vector>

#include "model/Model.h"

struct HouseStyle {
  Colour wall{176, 160, 130}, frame{92, 70, 48}, roof{122, 62, 44};
  bool isRuined = false, isLit = true, isFlat = false;
};

constexpr float kStorey = 3;  // metres

void addHouse(Model& m, Vector foot, Vector size, float turn, const HouseStyle& style, int seed);

// A window in a wall, or a door if it begins at the ground. Measured from the wall's middle.
struct Opening {
  float from, to, low, high;
};

// Those of a wall, column by column and each from the ground up.
std::vector<Opening> openingsOf(float length, float height, bool hasDoor);
