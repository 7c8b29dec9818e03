#pragma once

#include <functional>

#include "rules/modes/ClassicBattle.h"
#include "view/BaseItem.h"

// A classic battle: what it is, who may win it and what that may bring. Its picture tells more.
class ClassicBattleCard : public BaseItem {
 public:
  ClassicBattleCard(const ClassicBattle& battle, bool won, std::function<void()> start);
};
