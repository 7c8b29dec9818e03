#pragma once

#include "rules/Holdings.h"
#include "rules/ModuleType.h"
#include "rules/battle/FightRecord.h"
#include "service/Requests.h"
#include "view/BaseView.h"
#include "view/battle/Spray.h"

class BattleScene;
struct Improvement;

// Victory with its supplies, or defeat with three pieces of advice. Its parts appear one after the
// other; a tap shows them all at once.
class BattleResultView1 : public BaseDialog {
 public:
  explicit BattleResultView1(BattleScene& battle);
  void back() override;
  bool interruptible() const override { return false; }
  bool isArriving() const override { return bool(arriving_); }
  bool won() const { return won_; }
  // Where the line `gap` leads, which names what helps most.
  ModuleType remedy() const { return remedy_; }
  // Whether the player's formation has fought with fewer tanks than it takes.
  bool hasFreePlace() const;
  std::optional<SoundType> music() const override {
    return won_ ? SoundType::Victory : SoundType::Defeat;
  }

 private:
  // Who would meet if the player tried again.
  struct Rematch {
    std::optional<TankPlaces> team;  // of its own; none: the player's formation
    Formation own, enemy;
  };
  Rematch rematch() const;
  void showSupplies();
  void showBestTank();
  bool waits() const;  // whether supplies are still to be claimed
  void showClaim();
  void claim(int times);
  void showAdvice();
  void showPowers();
  void showGap(ModuleType cause);
  void offer(const std::string& advice, std::function<void()> go);
  static std::string adviceText(const Improvement& way, const Formation* enemy, double odds);
  void showHelp();
  void showCommander();
  void arrive(float seconds);  // poses the animation at this time since its start
  void settle();               // once all is shown
  void arriveWon(float seconds);
  void arriveLost(float seconds);
  void leave();
  void leaveFor(ModuleType module, const std::function<void()>& open);

  BattleScene& battle_;  // the screen below
  const bool attacked_;  // it is the defender's result
  const bool mayRetry_;  // an attack that the player has just made, on an enemy who stays
  const FightSide& own_;
  const bool won_;
  std::string chance_;  // of a lost attack, had it been tried again
  std::vector<Node*> supplies_;
  float supplyScale_ = 1;
  Node* outcome_ = nullptr;  // above the supplies: experience, a place gained; null for neither
  Node* next_ = nullptr;     // null if nothing follows
  Spray& sparks_;
  float seconds_ = 0;  // since the page came
  ModuleType remedy_{};
  bool refused_ = false;  // what can't be claimed holds nobody up
  PendingReply request_;
  Subscription arriving_, standing_, changed_;
};
