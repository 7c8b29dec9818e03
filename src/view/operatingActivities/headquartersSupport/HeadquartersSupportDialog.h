#pragma once

#include "service/Requests.h"
#include "view/BaseView.h"

// What headquarters sends each day: on its way, and then to be taken.
class HeadquartersSupportDialog : public BaseDialog {
 public:
  HeadquartersSupportDialog();

 private:
  void show();
  void showTime();

  PendingReply claim_;
  Subscription following_;
};
