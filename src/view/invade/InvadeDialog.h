#pragma once

#include "service/Requests.h"
#include "view/BaseView.h"

// The paratroopers' present wave, or the time until the next one.
class InvadeDialog : public BaseDialog {
 public:
  InvadeDialog();

 private:
  void show();

  PendingReply request_;
  Subscription following_;
};
