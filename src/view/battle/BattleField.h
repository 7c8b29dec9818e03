#pragma once

#include <array>

#include "rules/Battle.h"
#include "view/battle/Tank.h"

struct FightRecord;

// Plays a battle's report: two formations that drive up, fire and fall.
class BattleField : public Node {
 public:
  BattleField(const FightRecord& fight, const BattleReport& report);

  void play(std::function<void()> finished);
  void stop() { frame_.end(); }  // where it stands
  void setSpeed(float speed) { speed_ = speed; }
  Signal<int> roundBegins;

 private:
  void next();
  void release(const BattleReport::Action& action);
  void fire(const BattleReport::Action& action);
  void strike(const BattleReport::Effect& effect, bool strongly);
  void shake(float strength);
  void after(float seconds, std::function<void()> then);

  const FightRecord& fight_;
  const BattleReport& report_;
  Ticker time_;  // faster or slower than the player's
  float speed_ = 1;
  std::array<Tank*, BattleReport::places> tanks_{};
  Node* ground_;  // the tanks, the nearer ones in front
  Node* air_;     // shells and numbers
  size_t action_ = 0;
  int round_ = 0;
  std::function<void()> finished_;
  Subscription frame_, step_, shaking_;
};
