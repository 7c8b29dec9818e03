#pragma once

#include "view/BaseView.h"

// Asks before what the game has downloaded is cleared away. Accounts and settings stay.
class CleanupDialog : public BaseDialog {
 public:
  CleanupDialog(std::function<void()> keep, std::function<void()> clear);

  void back() override;

 private:
  std::function<void()> keep_;
};
