#pragma once

#include "engine/Ticker.h"
#include "rules/battle/Battle.h"
#include "widget/progress/BattleBloodBar.h"
#include "widget/progress/BattleMoraleBar.h"

// A tank on the battle field: its picture, its bars and how it moves. The node's place is where it
// stands on the ground.
class Tank : public Node {
 public:
  Tank(const Fighter& fighter, Side side, Ticker& time);

  void standAt(Vec2 place, float scale);
  void rollIn(float seconds);
  void aimAt(Vec2 target);  // turns its turret
  void fire(bool strongly);
  void hit(int64_t hp);  // shakes; `hp`: remaining hit points
  void showHp(int64_t hp);
  void setMorale(int morale) { morale_->show(morale); }
  void glow();  // announces the second skill

  // Once beaten it drives away instead of burning.
  void setWithdrawing() { isWithdrawing_ = true; }
  bool isWithdrawing() const { return isWithdrawing_; }

  bool destroyed() const { return hp_ <= 0; }
  Vec2 muzzle() const;  // in the field's space
  Vec2 middle() const;
  Rect outline() const { return picture_->bounds(); }  // on the screen

 private:
  void wreck();
  void driveAway();
  Vec2 gun() const;  // muzzle position in the tank's own space
  float forward() const { return side_ == Side::Attacker ? 1.f : -1.f; }

  Ticker& time_;
  Side side_;
  TankId id_;
  int64_t fullHp_, hp_;
  bool isWithdrawing_ = false;
  Sprite* shadow_;
  Sprite* picture_;
  Node* bars_;
  BattleBloodBar* blood_;
  BattleMoraleBar* morale_;
  Subscription moving_, reddening_, following_, shining_;
};
