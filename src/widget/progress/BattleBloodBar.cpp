/*
 * Sets two fills of one bar; on a loss only the front one falls, until setBack() lowers the other.
 */
#include "widget/progress/BattleBloodBar.h"

BattleBloodBar::BattleBloodBar(bool isEnemy, float percent)
    : BaseItem("widget/BattleBloodProgressBar") {
  if (isEnemy) front_.setPicture("Resources/battle/yishuz_29_2.png");
  front_.setPercent(percent);
  back_.setPercent(percent);
}

void BattleBloodBar::follow(float percent) {
  front_.setPercent(percent);
  if (back_.percent() < percent) back_.setPercent(percent);  // repaired
}
