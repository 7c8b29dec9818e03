#pragma once

#include "engine/Sprite.h"
#include "view/BaseItem.h"

// A tank's hit points. What it lost last stays visible for a moment behind what it has.
class BattleBloodBar : public BaseItem {
 public:
  BattleBloodBar(bool isEnemy, float percent);

  void follow(float percent);  // the front fill; the back one comes after it
  void setBack(float percent) { back_.setPercent(percent); }
  float back() const { return back_.percent(); }

 private:
  LoadingBar& front_ = find<LoadingBar>("bar1");
  LoadingBar& back_ = find<LoadingBar>("bar2");
};
