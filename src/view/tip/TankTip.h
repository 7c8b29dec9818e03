#pragma once

#include <functional>

#include "rules/Ids.h"
#include "view/BaseView.h"

// What a tank is: its values at the start, its skills and its history.
class TankTip : public BaseDialog {
 public:
  explicit TankTip(TankId tank);

  // Adds a way to what players think of the tank.
  void offerReviews(std::function<void()> open);
};
