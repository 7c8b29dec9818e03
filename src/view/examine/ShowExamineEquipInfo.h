#pragma once

#include <vector>

#include "rules/Holdings.h"
#include "view/BaseView.h"

// A piece of another player's equipment.
class ShowExamineEquipInfo : public BaseDialog {
 public:
  // `worn`: all that its tank carries.
  ShowExamineEquipInfo(const OwnedEquip& piece, const std::vector<OwnedEquip>& worn);

 private:
  void lowerAlloys();
  void showSuit(SuitId suit, const std::vector<OwnedEquip>& worn);
};
