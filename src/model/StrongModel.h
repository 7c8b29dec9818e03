#pragma once

#include <string>
#include <vector>

#include "rules/Ids.h"
#include "rules/ModuleType.h"

// A way for the player to grow stronger now.
struct Improvement {
  std::string name;
  std::string line;
  ModuleType module;  // opened by the button; also gives the picture
  bool isAtHand;      // the player has all that it takes
  TankId tank{};      // that it is about, if it is about one
};

std::string pictureOfWay(ModuleType module);

// Unused possessions first, then what the player can afford, then where to win more.
std::vector<Improvement> improvements();
