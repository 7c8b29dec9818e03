#pragma once

#include <functional>

#include "view/BaseItem.h"

struct MineTarget;

// Somebody whose mine can be raided.
class PlunderCell : public BaseItem {
 public:
  static constexpr Size cell{216, 330};
  static constexpr Vec2 origin{106, 153};

  PlunderCell(const MineTarget& target, std::function<void()> raid);
};
