#pragma once

#include "service/Requests.h"
#include "view/BaseView.h"

// The next enemy of the expedition against the tanks that the player sends: who is left, how much
// of them, and who faces whom.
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
