#pragma once

#include "rules/modes/ClassicBattle.h"
#include "view/BaseView.h"

// Tells what a classic battle was, and by which rule it is fought.
class ClassicBattleTip : public BaseDialog {
 public:
  explicit ClassicBattleTip(const ClassicBattle& battle);
};
