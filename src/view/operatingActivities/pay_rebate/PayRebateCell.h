#pragma once

#include <functional>

#include "rules/Ladder.h"
#include "view/BaseItem.h"

// One sum to be recharged.
class PayRebateCell : public BaseItem {
 public:
  static constexpr Size size{730, 152};

  PayRebateCell(const AnyLadder& rebate, const Rung& rung, std::function<void()> claim);
};
