#pragma once

#include "view/BaseItem.h"

// The badge of a VIP level.
class VipNode : public BaseItem {
 public:
  explicit VipNode(int level);
};

// Writes the level on a badge that a layout has.
void showVipLevel(Sprite& badge, int level);
