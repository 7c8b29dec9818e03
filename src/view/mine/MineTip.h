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
  void offerYield(int64_t earned);
  void occupy();
  void collect();

  const RareMineState mine_;
  PendingReply request_;
};
