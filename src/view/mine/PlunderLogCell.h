#pragma once

#include <functional>

#include "rules/Time.h"
#include "view/BaseItem.h"

struct RaidNews;

// A past raid.
class PlunderLogCell : public BaseItem {
 public:
  static constexpr float height = 150;

  PlunderLogCell(const RaidNews& raid, Time now, std::function<void()> watch);
};
