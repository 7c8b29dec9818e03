#pragma once

#include "rules/AwardEntry.h"
#include "view/BaseItem.h"

// One round of a sweep and what it brought. Its bottom left corner is its origin.
class AutoFightItem : public BaseItem {
 public:
  AutoFightItem(int round, const AwardList& awards);

  static constexpr float height = 118;
};
