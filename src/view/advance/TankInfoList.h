#pragma once

#include "rules/Attributes.h"
#include "rules/Holdings.h"
#include "rules/Ids.h"
#include "view/BaseItem.h"
#include "view/style/Type.h"

// A tank's attributes, each with what its next state adds. Its top left corner is its origin.
class AdvanceInfoList : public BaseItem {
 public:
  AdvanceInfoList() : BaseItem("view/advance/TankInfoList") { type::onPanel(layout()); }
  void show(TankId tank, const OwnedTank& now, const OwnedTank& next);

 private:
  void showGain(int row, const char* name, AttributeType type, int64_t gain);
};
