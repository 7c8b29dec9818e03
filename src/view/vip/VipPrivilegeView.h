#pragma once

#include "service/Requests.h"
#include "view/BaseView.h"

// The present VIP level, what the next one needs, and a page for each level.
class VipPrivilegeView : public BaseView {
 public:
  VipPrivilegeView();
  explicit VipPrivilegeView(int level);  // opens its page

 private:
  void showAll();
  void turnTo(int level);
  void claim();

  int shown_ = 1;
  Node* page_ = nullptr;
  PendingReply request_;
  Subscription changed_;
};
