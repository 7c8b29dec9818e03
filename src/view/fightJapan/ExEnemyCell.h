#pragma once

#include <functional>
#include <string>

#include "view/BaseItem.h"

// An enemy on the road.
class ExEnemyCell : public BaseItem {
 public:
  ExEnemyCell(const std::string& name, bool beaten, std::function<void()> tapped);
};
