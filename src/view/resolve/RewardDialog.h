#pragma once

#include "rules/AwardEntry.h"
#include "view/BaseView.h"

// Shows what a decomposition yields, and asks whether to go on.
class RewardDialog : public BaseDialog {
 public:
  RewardDialog(const AwardList& yield, std::function<void()> confirmed);
};
