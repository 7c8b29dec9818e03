#pragma once

#include <array>

#include "rules/battle/Battle.h"
#include "view/battle/Tank.h"

struct FightRecord;
struct Skill;

// Plays a battle's report: two formations that drive up, fire and fall.
class BattleField : public Node {
 public:
  BattleField(const FightRecord& fight, const BattleReport& report, Node& map);

  void fit(float width);  // the formations stand wider apart, and larger, on a long screen
  void play(std::function<void()> finished);
  void stop();     // freezes the battle
  void showEnd();  // what the rest of it leaves of both formations
  void setSpeed(float speed) { speed_ = speed; }
  Signal<int> roundBegins;

 private:
  void next();
  Vec2 behind(size_t place) const;
  const Fighter& fighterAt(size_t place) const;
  void aim(const BattleReport::Action& action);
  void release(const BattleReport::Action& action);
  void fire(const BattleReport::Action& action);
  void strike(const BattleReport::Action& action, size_t first, size_t end, const Skill* released);
  void strike(const BattleReport::Effect& effect, const Skill* released);
  void spotlight(const BattleReport::Action& action);
  void shake(float strength);
  void closeIn(const Tank& struck);
  void after(float seconds, std::function<void()> then);

  const FightRecord& fight_;
  const BattleReport& report_;
  Node& map_;    // background, on a layer below
  Ticker time_;  // runs at the chosen playback speed
  float speed_ = 1;
  float farewell_ = 1.1f;  // seconds from the last shot to the result
  float pace_ = 1;         // below 1 in the slow motion at the end
  std::array<Tank*, BattleReport::places> tanks_{};
  Node* ground_;  // layer of the tanks, the nearer ones in front
  Node* air_;     // layer of shells and numbers
  size_t action_ = 0;
  int round_ = 0;
  std::function<void()> finished_;
  Subscription frame_, step_, shaking_, spotlight_, closing_;
};
