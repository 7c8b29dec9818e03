#pragma once

#include <string>
#include <vector>

#include "rules/ModuleType.h"

// A way for the player to grow stronger now.
struct Improvement {
  std::string name;
  std::string line;
  ModuleType module;  // where it is done, and whose picture it has
};

std::string pictureOfWay(ModuleType module);

// What they have and don't use first, then what they can pay, then where to win more.
std::vector<Improvement> improvements();
