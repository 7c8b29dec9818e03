#pragma once

#include <functional>

#include "service/Requests.h"
#include "view/BaseView.h"
#include "view/common/StandardButton.h"

// The next enemy of the expedition against the player's chosen tanks: the remaining tanks of both
// sides, their health, and which ones face each other.
class EnemyInfoDialog : public BaseDialog {
 public:
  // `goOn` leads to the stop after it.
  EnemyInfoDialog(int stop, std::function<void()> goOn);

 private:
  void show();
  void tap(size_t place);
  void fill(size_t place);
  void fight();

  const int stop_;
  const std::function<void()> goOn_;
  StandardButton& reserves_;
  Subscription changed_;
  PendingReply request_;
};
