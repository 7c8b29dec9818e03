#pragma once

#include "engine/TextField.h"
#include "view/BaseView.h"

// Quick registration of a named account.
class RegisterDialog : public BaseDialog {
 public:
  RegisterDialog();

 private:
  void finish();

  TextField& account_;
  TextField& password_;
  Subscription registered_;
};
