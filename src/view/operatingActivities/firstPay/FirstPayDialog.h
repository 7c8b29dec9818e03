#pragma once

#include "service/Requests.h"
#include "view/BaseView.h"

// The gift for the first recharge.
class FirstPayDialog : public BaseDialog {
 public:
  FirstPayDialog();

 private:
  void show();
  void act();

  PendingReply claim_;
  Subscription changed_;
};
