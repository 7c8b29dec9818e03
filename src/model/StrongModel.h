#pragma once

#include <string>
#include <vector>

#include "rules/ModuleType.h"

// A way for the player to grow stronger now.
struct Improvement {
  std::string name;
  std::string line;
  ModuleType module;  // opened by the button; also gives the picture
  bool isAtHand;      // the player has all that it takes
};

std::string pictureOfWay(ModuleType module);

// Unused possessions first, then what the player can afford, then where to win more.
std::vector<Improvement> improvements();
