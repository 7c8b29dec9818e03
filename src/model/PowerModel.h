#pragma once

#include <optional>

#include "engine/Subscription.h"

// Shows by how much the formation has become stronger, whatever made it so. That waits while
// a battle goes on or awards are shown.
class PowerModel {
 public:
  PowerModel();

 private:
  void compareSoon();
  void compare();

  std::optional<int64_t> shown_;
  Subscription timer_, switched_, changed_, topChanged_;
};
