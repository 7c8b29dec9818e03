#pragma once

#include "rules/event/AchieveShare.h"
#include "service/Requests.h"
#include "view/operatingActivities/EventParts.h"
#include "view/template/ListDialog.h"

// Achievements to share with friends, for diamonds.
class AchieveShareDialog : public ListDialog {
 public:
  AchieveShareDialog();

 private:
  std::unique_ptr<Node> rowOf(const ShareMilestone& milestone);
  void show();

  PendingReply request_;
  Subscription following_;
};

// Once a day, when the player returns to the town, tells of an achievement to share. Returns false
// if there is none.
bool inviteToShare();

// Chooses where to send the message.
class ChooseShare : public ListDialog {
 public:
  ChooseShare(std::string message, std::function<void()> shared);

 private:
  std::string message_;
  std::function<void()> shared_;
  PendingReply request_;
};
