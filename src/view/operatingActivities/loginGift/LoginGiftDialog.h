#pragma once

#include <vector>

#include "service/Requests.h"
#include "view/BaseView.h"
#include "view/operatingActivities/EventParts.h"
#include "widget/ListView.h"

// The awards for a role's first days, and where else its main prize can be had.
class LoginGiftDialog : public BaseDialog {
 public:
  LoginGiftDialog();

 private:
  void show();
  void claim(int day);

  std::vector<Rung> rungs_;
  ListView days_;
  PendingReply claim_;
  EventWatch watch_;
};
