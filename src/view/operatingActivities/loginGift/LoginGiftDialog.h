#pragma once

#include "service/Requests.h"
#include "view/BaseView.h"
#include "widget/ListView.h"

// The awards for a role's first days, and where else its main prize can be had.
class LoginGiftDialog : public BaseDialog {
 public:
  LoginGiftDialog();

 private:
  void showState();
  void claim(int day);

  ListView days_;
  PendingReply claim_;
  Subscription changed_;
};
