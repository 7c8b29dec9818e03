#pragma once

#include <optional>

#include "engine/Subscription.h"
#include "rules/Player.h"

// Shows by how much the formation has become stronger, whatever made it so. During a battle that
// waits.
class PowerModel {
 public:
  PowerModel();

 private:
  void compare();

  std::optional<int64_t> shown_;
  PlayerId player_{};
  Subscription changed_, topChanged_;
};
