#pragma once

#include "view/BaseView.h"

class BattleScene;

// The end of a fight without a winner: what was achieved, and what it brought.
class BattleResultView2 : public BaseDialog {
 public:
  explicit BattleResultView2(BattleScene& battle);
  void back() override;
  bool interruptible() const override { return false; }

 private:
  BattleScene& battle_;  // the screen below
};
