#pragma once

#include <functional>
#include <string>

#include "rules/Time.h"
#include "view/BaseItem.h"

struct RaidNews;

// "林雪洗劫了您的矿区，损失53.5万银币"
std::string textOf(const RaidNews& raid);

// A past raid.
class PlunderLogCell : public BaseItem {
 public:
  static constexpr float height = 150;

  // Without `revenge` none is offered.
  PlunderLogCell(const RaidNews& raid, Time now, std::function<void()> watch,
                 std::function<void()> revenge);
};
