#pragma once

#include "service/Requests.h"
#include "view/BaseView.h"

// The player's own mine, and the way to those of others.
class MineView : public BaseView {
 public:
  MineView();
  void back() override;

 private:
  void harvest();
  void show();

  PendingReply request_;
  Subscription following_;
};
