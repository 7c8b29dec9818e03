#pragma once

#include "engine/TextField.h"
#include "view/BaseView.h"

// Gives a guest's account a name and a password, and a reward for it.
class BindAccountDialog : public BaseDialog {
 public:
  BindAccountDialog();

 private:
  void show();
  void finish();

  TextField& account_;
  TextField& password_;
  Subscription changed_;
};
