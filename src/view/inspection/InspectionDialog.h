#pragma once

#include "service/Requests.h"
#include "view/BaseView.h"

// The troops that can be inspected once a day, for refined iron.
class InspectionDialog : public BaseDialog {
 public:
  InspectionDialog();

 private:
  void show();

  PendingReply request_;
  Subscription changed_;
};
