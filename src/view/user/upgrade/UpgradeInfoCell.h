#pragma once

#include "rules/Commander.h"
#include "view/BaseItem.h"

// The values that a commander's level gives, before a rise and after it.
class UpgradeInfoCell : public BaseItem {
 public:
  UpgradeInfoCell(const Commander& before, const Commander& after, Time now);
};
