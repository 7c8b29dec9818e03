#pragma once

#include "rules/event/AchieveShare.h"
#include "service/Requests.h"
#include "view/operatingActivities/EventParts.h"
#include "view/template/ListDialog.h"

// What the player may tell friends of, for diamonds.
class AchieveShareDialog : public ListDialog {
 public:
  AchieveShareDialog();

 private:
  std::unique_ptr<Node> rowOf(const ShareMilestone& milestone);
  void show();

  PendingReply request_;
  EventWatch watch_;
};

// Once a day it tells a player who comes back to the town that something can be shared. False if
// nothing can.
bool inviteToShare();

// Where the message goes.
class ChooseShare : public ListDialog {
 public:
  ChooseShare(std::string message, std::function<void()> shared);

 private:
  std::string message_;
  std::function<void()> shared_;
  PendingReply request_;
};
