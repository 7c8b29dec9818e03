#pragma once

#include "view/BaseItem.h"

struct FightSide;

// Who fights whom.
class BattleHeader : public BaseItem {
 public:
  BattleHeader(const FightSide& left, const FightSide& right);

 private:
  void show(const FightSide& side, const char* name, const std::string& officer);
};
