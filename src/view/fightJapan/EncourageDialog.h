#pragma once

#include "service/Requests.h"
#include "view/BaseView.h"

// Whisky for the troops: six boosts that last as long as the run.
class EncourageDialog : public BaseDialog {
 public:
  EncourageDialog();

 private:
  void show();
  void talk();

  size_t lastWords_ = 0;
  PendingReply request_;
  Subscription changed_, talking_;
};
