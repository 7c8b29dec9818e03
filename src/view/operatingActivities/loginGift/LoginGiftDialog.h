#pragma once

#include <vector>

#include "engine/Text.h"
#include "service/Requests.h"
#include "view/BaseView.h"
#include "view/operatingActivities/EventParts.h"
#include "widget/ListView.h"

// The awards for a role's first days, and where else its main prize can be had.
class LoginGiftDialog : public BaseDialog {
 public:
  LoginGiftDialog();

 private:
  void show();
  void claim(int day);

  std::vector<Rung> rungs_;
  ListView days_;
  Text* prizeDay_;
  Text* nextGift_;  // what the button gives
  PendingReply claim_;
  Subscription following_;
};
