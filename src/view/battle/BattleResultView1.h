#pragma once

#include "view/BaseView.h"

class BattleScene;

// Victory with its supplies, or defeat with three pieces of advice.
class BattleResultView1 : public BaseDialog {
 public:
  explicit BattleResultView1(BattleScene& battle);
  void back() override { leave(); }
  bool interruptible() const override { return false; }

 private:
  void showSupplies();
  void showAdvice();
  void leave();

  BattleScene& battle_;  // the screen below
};
