#pragma once

#include <set>

#include "engine/Subscription.h"
#include "rules/Ids.h"

class Node;

// Tells the player of each tank that enters the catalogue, once no battle is in the way.
class AchievementModel {
 public:
  AchievementModel();

 private:
  void follow();
  void announce();

  bool known_ = false;
  std::set<TankId> tanks_, added_;
  Subscription switched_, changed_, topChanged_, waiting_;
};
