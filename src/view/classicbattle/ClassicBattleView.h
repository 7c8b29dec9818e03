#pragma once

#include "rules/modes/ClassicBattle.h"
#include "service/Requests.h"
#include "view/BaseView.h"

// The classic battles that are offered to the player.
class ClassicBattleView : public BaseView {
 public:
  ClassicBattleView();

 private:
  void show();
  void start(int battle);

  PendingReply request_;
  Subscription changed_;
};
