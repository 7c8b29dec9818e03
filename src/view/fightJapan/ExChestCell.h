#pragma once

#include <functional>

#include "view/BaseItem.h"

// A chest on the road: it glows when it can be opened.
class ExChestCell : public BaseItem {
 public:
  enum class State { Ahead, Reached, Opened };
  ExChestCell(State state, std::function<void()> tapped);
};
