#pragma once

#include "service/Requests.h"
#include "view/BaseView.h"
#include "widget/ListView.h"

// What each VIP level brings every day, and today's award of the player's own.
class VipAwardDialog : public BaseDialog {
 public:
  VipAwardDialog();

 private:
  void showState();

  ListView list_;
  Node& today_;
  PendingReply request_;
  Subscription changed_;
};
