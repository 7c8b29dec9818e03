#pragma once

#include "service/Requests.h"
#include "view/BaseView.h"

// The player's own mine, and the way to those of others.
class MineView : public BaseView {
 public:
  MineView();
  void back() override;

 private:
  void harvest();
  void show();
  void tellOfRobbers();

  int64_t lastRaid_;  // the fight of the latest one that the player knows of
  PendingReply request_;
  Subscription following_;
};
