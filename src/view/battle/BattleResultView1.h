#pragma once

#include "service/Requests.h"
#include "view/BaseView.h"
#include "view/battle/Spray.h"

class BattleScene;

// Victory with its supplies, or defeat with three pieces of advice. Its parts arrive one after the
// other; who doesn't want to wait taps.
class BattleResultView1 : public BaseDialog {
 public:
  explicit BattleResultView1(BattleScene& battle);
  void back() override;
  bool interruptible() const override { return false; }
  std::optional<SoundType> music() const override {
    return won_ ? SoundType::Victory : SoundType::Defeat;
  }

 private:
  void showSupplies();
  void showBestTank();
  void showClaim();
  void claim(int times);
  void showAdvice();
  void showGap();
  void showCommander();
  void arrive(float seconds);  // how it looks that long after it began
  void arriveWon(float seconds);
  void arriveLost(float seconds);
  void leave();

  BattleScene& battle_;  // the screen below
  const bool won_;
  std::vector<Node*> supplies_;
  float supplyScale_ = 1;
  Node* experience_ = nullptr;  // if the fight brought some
  Spray& sparks_;
  bool claimed_;  // or nothing is to be claimed
  PendingReply request_;
  Subscription arriving_;
};
