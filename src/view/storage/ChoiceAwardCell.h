#pragma once

#include <functional>

#include "rules/AwardEntry.h"
#include "view/BaseItem.h"

// One of several awards to choose from. A tap chooses it.
class ChoiceAwardCell : public BaseItem {
 public:
  ChoiceAwardCell(const AwardEntry& award, std::function<void()> choose);
};
