#pragma once

#include <vector>

#include "rules/Ladder.h"
#include "service/Requests.h"
#include "view/BaseView.h"
#include "widget/ListView.h"

// Diamonds for the campaign's first scenes, while the event runs.
class HeroicRacingDialog : public BaseDialog {
 public:
  HeroicRacingDialog();

 private:
  void show();

  std::vector<Rung> rungs_;
  PendingReply claim_;
  ListView goals_;
  Subscription following_;
};
