#pragma once

#include "rules/garage/TankSet.h"
#include "view/BaseItem.h"

// One set of tanks: which of them the player has had, and what the set gives.
class AchievementItemView : public BaseItem {
 public:
  explicit AchievementItemView(const TankSet& set);

 private:
  void showTanks(const TankSet& set);
  void showStar(const TankSet& set, int star);
};
