#pragma once

#include "rules/mine/RareMine.h"
#include "service/Requests.h"
#include "view/BaseView.h"

// One rare mine: who holds it, what it yields, and the button that takes it or brings it in.
class MineTip : public BaseDialog {
 public:
  explicit MineTip(RareMineState mine);

 private:
  void showHolder();
  void occupy();
  void collect();

  const RareMineState mine_;
  PendingReply request_;
};
