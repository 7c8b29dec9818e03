#pragma once

#include "service/Requests.h"
#include "view/BaseView.h"

// Energy, for diamonds or from a beef can.
class BuyOrUseDialog : public BaseDialog {
 public:
  // `tooLittle` is the energy that has just not been enough for something.
  explicit BuyOrUseDialog(int64_t tooLittle = -1);

 private:
  void showState();
  void askToBuy();

  const int64_t tooLittle_;
  PendingReply request_;
  Subscription changed_;
};
