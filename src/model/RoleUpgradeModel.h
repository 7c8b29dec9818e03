#pragma once

#include <optional>

#include "engine/Subscription.h"
#include "rules/Commander.h"

// Tells the player of each rise of the commander, over whatever screen shows, but not before a
// battle is over.
class RoleUpgradeModel {
 public:
  RoleUpgradeModel();

 private:
  void announce();
  void announceAfterToasts();

  std::optional<Commander> before_;  // state before the first rise that hasn't been shown
  Subscription switched_, rose_, topChanged_, announcing_;
};
