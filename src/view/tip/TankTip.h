#pragma once

#include <functional>

#include "rules/Ids.h"
#include "view/BaseView.h"

class ScrollView;

// What a tank is: its values at the start, its skills and its history.
class TankTip : public BaseDialog {
 public:
  explicit TankTip(TankId tank);

  // Buttons below, for screens that offer more than the tip.
  void offerConfirm(std::function<void()> confirm);
  void offerReviews(std::function<void()> open);

 private:
  void offer(const char* button, std::function<void()> click);
};
