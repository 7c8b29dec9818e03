#pragma once

#include "rules/AwardEntry.h"
#include "view/BaseView.h"

// Shows what a decomposition yields, and asks whether to go on.
class RewardDialog : public BaseDialog {
 public:
  // `loss` tells what is given up, and what of it doesn't come back.
  RewardDialog(const AwardList& yield, const std::string& loss, std::function<void()> confirmed);
};
