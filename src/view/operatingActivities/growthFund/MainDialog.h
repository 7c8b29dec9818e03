#pragma once

#include <vector>

#include "rules/Ladder.h"
#include "service/Requests.h"
#include "view/BaseView.h"
#include "widget/ListView.h"

// A fund that pays diamonds as the commander rises.
class GrowthFundDialog : public BaseDialog {
 public:
  GrowthFundDialog();

 private:
  void show();
  void buy();

  std::vector<Rung> rungs_;
  PendingReply request_;
  ListView steps_;
  Subscription changed_;
};
