#pragma once

#include <vector>

#include "rules/contest/CrossServer.h"
#include "service/Requests.h"
#include "view/BaseView.h"
#include "widget/ListView.h"

// What other commanders have given to the whole district.
class Welfare : public BaseDialog {
 public:
  Welfare();

 private:
  void show();
  void claim();

  std::vector<WelfareGift> gifts_;
  ListView list_;
  Text& title_;
  PendingReply loading_, request_;
};
