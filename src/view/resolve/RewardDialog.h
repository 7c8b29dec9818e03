#pragma once

#include "rules/AwardEntry.h"
#include "view/BaseView.h"

// Shows what a decomposition yields, and asks whether to go on.
class RewardDialog : public BaseDialog {
 public:
  // `loss` tells what doesn't come back, if anything.
  RewardDialog(const AwardList& yield, const std::string& loss, std::function<void()> confirmed);
};
