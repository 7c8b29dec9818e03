#pragma once

#include <functional>

#include "rules/event/HeroicRacing.h"
#include "view/BaseItem.h"

// One scene to be cleared.
class HeroicRacingItem : public BaseItem {
 public:
  static constexpr Size size{742, 158};

  HeroicRacingItem(const RacingGoal& goal, const Rung& rung, std::function<void()> claim);
};
