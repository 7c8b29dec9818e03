#pragma once

#include <vector>

#include "rules/Ladder.h"
#include "service/Requests.h"
#include "view/BaseView.h"
#include "widget/ListView.h"

// Awards for all that is recharged while the event runs.
class PayRebateDialog : public BaseDialog {
 public:
  explicit PayRebateDialog(const AnyLadder& rebate);

  float messageDepth() const override { return 16; }  // above its own title

 private:
  void showPrize();
  void show();
  void showTime();

  const AnyLadder& rebate_;
  std::vector<Rung> rungs_;
  PendingReply claim_;
  ListView tiers_;
  Subscription following_;
};
