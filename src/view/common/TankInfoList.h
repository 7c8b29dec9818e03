#pragma once

#include "rules/Attributes.h"
#include "rules/TankModel.h"
#include "view/BaseItem.h"
#include "view/style/Type.h"

// What is known of one tank, in lines. Its top left corner is its origin.
class TankInfoList : public BaseItem {
 public:
  TankInfoList() : BaseItem("view/common/TankInfoList") { type::onPanel(layout()); }
  void show(const TankModel& tank, int level, const Attributes& attributes);
};

// Fills the lines of a tank that a layout has, under the names that all of them share.
void showTankLines(Node& parent, const TankModel& tank, int level, const Attributes& attributes);
