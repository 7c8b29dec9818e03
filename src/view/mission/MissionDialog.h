#pragma once

#include "rules/garage/Missions.h"
#include "service/Requests.h"
#include "view/template/ListDialog.h"

// Missions that other commanders offer, and the one that runs.
class MissionDialog : public ListDialog {
 public:
  MissionDialog();

 private:
  std::unique_ptr<Node> rowOf(int row);
  void show();
  void showTime();
  void accept(const Mission& mission);
  void claim();
  void buyIntelligence();

  bool isCounting_ = false;
  PendingReply request_;
  Subscription following_;
};
