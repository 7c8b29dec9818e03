#pragma once

#include "view/BaseItem.h"

struct FightSide;

// Both opponents, above the field.
class BattleHeader : public BaseItem {
 public:
  BattleHeader(const FightSide& left, const FightSide& right);

 private:
  void show(const FightSide& side, const char* name, const std::string& officer);
};
