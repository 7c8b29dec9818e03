#pragma once

#include "rules/Ids.h"
#include "service/Requests.h"
#include "view/BaseView.h"

// One step of a set: what it gives now and then, and what that costs.
class UpgradeDescDialog : public BaseDialog {
 public:
  explicit UpgradeDescDialog(SetId set);

 private:
  void showStep();
  void raise();

  SetId set_;
  PendingReply request_;
  Subscription changed_;
};
