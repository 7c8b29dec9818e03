#pragma once

#include "rules/talk/Chat.h"
#include "service/Requests.h"
#include "view/BaseView.h"

// Another player's card, with all that can be done with them.
class UserInfoDialog : public BaseDialog {
 public:
  explicit UserInfoDialog(const PlayerCard& player);
  void resumed() override;

 private:
  const PlayerId id_;
  PendingReply drill_, profile_;
};
