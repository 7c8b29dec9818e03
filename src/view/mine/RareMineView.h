#pragma once

#include <vector>

#include "rules/mine/RareMine.h"
#include "service/Requests.h"
#include "view/BaseView.h"

// The rare mines, one area at a time.
class RareMineView : public BaseView {
 public:
  RareMineView();
  void resumed() override { load(area_); }

 private:
  void load(int area);
  void show();

  int area_;
  int own_;
  std::vector<RareMineState> mines_;
  PendingReply request_;
  Subscription following_;
};
