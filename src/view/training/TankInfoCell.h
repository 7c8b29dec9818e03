#pragma once

#include "rules/Ids.h"
#include "view/BaseItem.h"

// One of the player's tanks in the training ground's list.
class TankInfoCell : public BaseItem {
 public:
  static constexpr Size cell{210, 134};
  static constexpr Vec2 origin{0, 3};

  TankInfoCell(TankId tank, bool selected);

  void onClick(std::function<void()> handler) {
    find<Widget>("tankImage").onClick(std::move(handler));
  }
};
