#pragma once

#include "rules/mine/RareMine.h"
#include "service/Requests.h"
#include "view/BaseView.h"

// One rare mine: its holder, its yield, and the button that occupies it or collects the yield.
class MineTip : public BaseDialog {
 public:
  explicit MineTip(RareMineState mine);

 private:
  void showHolder();
  void offerMine();
  void showYield();
  void occupy();
  void collect();
  void leaveLost();
  int64_t earned() const;
  bool isFull() const;

  const RareMineState mine_;
  Subscription following_;
  PendingReply request_;
};
