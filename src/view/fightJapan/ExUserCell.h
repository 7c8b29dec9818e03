#pragma once

#include <string>

#include "view/BaseItem.h"

// The leader of one side of the next fight: a player's portrait, or 0 for an enemy officer.
class ExUserCell : public BaseItem {
 public:
  ExUserCell(int head, const std::string& name, int level, const std::string& count);
};
