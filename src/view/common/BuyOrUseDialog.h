#pragma once

#include "service/Requests.h"
#include "view/BaseView.h"

// Energy, for diamonds or from a beef can.
class BuyOrUseDialog : public BaseDialog {
 public:
  BuyOrUseDialog();

 private:
  void showState();
  void askToBuy();

  PendingReply request_;
  Subscription changed_;
};
