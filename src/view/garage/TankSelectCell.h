#pragma once

#include <functional>

#include "rules/Ids.h"
#include "view/BaseItem.h"

// A tank that can be sent into the field.
class TankSelectCell : public BaseItem {
 public:
  static constexpr Size cell{830, 158};

  TankSelectCell(TankId tank, std::function<void()> deploy);
};
