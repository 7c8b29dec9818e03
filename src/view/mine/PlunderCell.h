#pragma once

#include <functional>

#include "view/BaseItem.h"

struct MineTarget;

// A player whose mine can be raided.
class PlunderCell : public BaseItem {
 public:
  static constexpr Size cell{211, 330};
  static constexpr Vec2 origin{105.5f, 153};

  PlunderCell(const MineTarget& target, std::function<void()> raid);
};
