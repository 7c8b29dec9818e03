#pragma once

#include <functional>

#include "rules/modes/ClassicBattle.h"
#include "view/BaseItem.h"

// A classic battle with its recommended power and possible awards. A tap on the picture tells more.
class ClassicBattleCard : public BaseItem {
 public:
  ClassicBattleCard(const ClassicBattle& battle, bool won, std::function<void()> start);
};
