#pragma once

#include "engine/TextField.h"
#include "service/Requests.h"
#include "view/BaseView.h"

// Redeems a gift code.
class ExCDKeyDialog : public BaseDialog {
 public:
  ExCDKeyDialog();

 private:
  void redeem();

  TextField& code_;
  PendingReply request_;
};
