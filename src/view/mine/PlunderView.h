#pragma once

#include <vector>

#include "rules/mine/Mine.h"
#include "service/Requests.h"
#include "view/BaseView.h"
#include "widget/ListView.h"

// Other players' mines: targets for raids and for revenge.
class PlunderView : public BaseView {
 public:
  PlunderView();
  void fit() override;
  void resumed() override { load("mine.targets"); }

 private:
  void load(const std::string& request);
  void askToRaid(const MineTarget& target);
  void raid(const MineTarget& target);
  void show();

  std::vector<MineTarget> targets_;
  int64_t power_ = 0;  // of the player, when the targets' odds were told
  ListView list_;
  PendingReply request_;
  Subscription changed_;
};
