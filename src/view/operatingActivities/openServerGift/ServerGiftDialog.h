#pragma once

#include <vector>

#include "rules/Ladder.h"
#include "service/Requests.h"
#include "view/BaseView.h"
#include "widget/ListView.h"

// Fifteen bags, one for each of a role's first days of play.
class ServerGiftDialog : public BaseDialog {
 public:
  ServerGiftDialog();

 private:
  void show();

  std::vector<Rung> rungs_;
  PendingReply claim_;
  ListView days_;
  Subscription changed_;
};
