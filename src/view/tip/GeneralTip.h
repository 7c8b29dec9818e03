#pragma once

#include "rules/AwardEntry.h"
#include "view/BaseView.h"

// What an item, a resource, an alloy or a war soul is.
class GeneralTip : public BaseDialog {
 public:
  explicit GeneralTip(const AwardEntry& award);
};
