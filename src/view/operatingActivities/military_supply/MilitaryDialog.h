#pragma once

#include <vector>

#include "rules/Ladder.h"
#include "service/Requests.h"
#include "view/operatingActivities/EventParts.h"
#include "view/template/ListDialog.h"

// Tasks, login days and recharges that pay supply points, and the way to the shop that takes them.
class MilitaryDialog : public ListDialog {
 public:
  MilitaryDialog();

 private:
  void show();

  int tab_ = 0;
  std::vector<Rung> rungs_;
  PendingReply request_;
  Subscription following_;
};
