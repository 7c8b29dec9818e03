#pragma once

#include <vector>

#include "rules/Ladder.h"
#include "rules/Ranking.h"
#include "service/Requests.h"
#include "view/BaseView.h"
#include "widget/ListView.h"

// Supplies taken while the event runs earn packs, and the day's most eager ones silver.
class ArmyAssaultDialog : public BaseDialog {
 public:
  ArmyAssaultDialog();

  void resumed() override { load(); }

 private:
  void show();
  void load();
  void openPacks();

  std::vector<RankRow> rows_;
  std::vector<Rung> rungs_;
  PendingReply ranking_, opening_;
  ListView ranks_;
  Subscription following_;
};
