#pragma once
#include <string>
#include <vector>

// The shapes of turrets, and of the mantlets that close the openings of their guns.

enum class Mantlet { Plate, Roll, Ball, Collar, Slot };

struct Corner {
  float x, z;
};

struct Level {
  float shift, height, size;
};

struct Cupola {
  float x, z, radius = 0;
};

// All its measures are shares of its length, width and height.
struct TankTurret {
  float width;                // for a length of 1
  std::vector<Corner> plan;   // its right half from above: x from 1 in front to -1, z up to 1
  std::vector<Level> levels;  // from its foot up; the shift is forward
  Mantlet mantlet;
  float mantletWidth;
  Cupola cupola = {};
  bool isCast = false, isOpen = false, hasBin = false;
};

const TankTurret& tankTurret(const std::string& name);
Mantlet mantlet(const std::string& name);
