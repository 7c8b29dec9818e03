/*
 * Shows the pips up to the morale: 2 lights bar1 and bar2, 0 none, above 4 all.
 */
#pragma once

#include "view/BaseItem.h"

// A tank's morale in four pips.
class BattleMoraleBar : public BaseItem {
 public:
  explicit BattleMoraleBar(int morale) : BaseItem("widget/BattleMoraleBar") { show(morale); }

  void show(int morale) {
    for (int pip = 1; pip <= 4; ++pip) find("bar" + std::to_string(pip)).setVisible(pip <= morale);
  }
};
