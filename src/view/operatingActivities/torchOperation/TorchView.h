#pragma once

#include <vector>

#include "rules/TorchOperation.h"
#include "service/Requests.h"
#include "view/BaseView.h"
#include "view/operatingActivities/EventParts.h"
#include "widget/ListView.h"
#include "widget/TabButtonGroup.h"

// Seven days, each with a torch, and the chosen one's tasks under four tabs.
class TorchView : public BaseView {
 public:
  TorchView();

 private:
  void choose(int day);
  void show();
  std::vector<Rung> rungsOf(int day, int page) const;  // page 0: of all

  int day_ = 0, page_ = 1;
  std::vector<Rung> all_, rungs_;
  std::vector<BaseItem*> days_;
  PendingReply request_;
  TabButtonGroup tabs_{[this](int tab) {
    page_ = tab + 1;
    show();
  }};
  ListView list_;
  EventWatch watch_;
};
