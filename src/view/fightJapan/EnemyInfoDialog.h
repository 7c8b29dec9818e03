#pragma once

#include "service/Requests.h"
#include "view/BaseView.h"

// The next enemy of the expedition against the player's chosen tanks: the remaining tanks of both
// sides, their health, and which ones face each other.
class EnemyInfoDialog : public BaseDialog {
 public:
  explicit EnemyInfoDialog(int stop);

 private:
  void show();
  void tap(size_t place);
  void fight();

  const int stop_;
  Subscription changed_;
  PendingReply request_;
};
