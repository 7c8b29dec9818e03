#pragma once

#include "rules/talk/Chat.h"
#include "service/Requests.h"
#include "view/BaseView.h"

// Asks before a player is blocked.
class BlockDialog : public BaseDialog {
 public:
  explicit BlockDialog(const PlayerCard& player);

 private:
  PendingReply blocking_;
};
