#pragma once

#include "view/BaseView.h"

// Asks whether to make a guest account and a new role at once.
class ReminderDialog : public BaseDialog {
 public:
  ReminderDialog();

 private:
  Subscription created_;
};
