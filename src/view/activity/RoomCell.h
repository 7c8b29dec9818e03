#pragma once

#include "rules/ModuleType.h"
#include "view/BaseItem.h"

// The card of one mode in the battle room.
class RoomCell : public BaseItem {
 public:
  // The key names the card's pictures.
  RoomCell(const std::string& key, ModuleType module);
};
