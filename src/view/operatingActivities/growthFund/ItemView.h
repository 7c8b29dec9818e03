#pragma once

#include <functional>

#include "rules/event/GrowthFund.h"
#include "view/BaseItem.h"

// A level that the fund pays for.
class FundItem : public BaseItem {
 public:
  static constexpr Size size{636, 144};

  FundItem(const FundStep& step, const Rung& rung, std::function<void()> claim);
};
