#pragma once

#include "service/Requests.h"
#include "view/BaseView.h"
#include "widget/ListView.h"

// The month's sign-ins, each with its award.
class SignInDialog : public BaseDialog {
 public:
  SignInDialog();

 private:
  std::unique_ptr<Node> rowOf(int row);
  void show();
  void sign();

  std::unique_ptr<ListView> list_;
  Time month_ = 0;  // that it shows
  PendingReply request_;
  Subscription changed_;
};
