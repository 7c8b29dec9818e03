#pragma once

#include <functional>
#include <optional>

#include "rules/battle/FightRecord.h"
#include "view/BaseView.h"
#include "view/battle/BattleField.h"
#include "view/battle/showFight.h"

// What follows a battle on the screen.
struct BattleEnd {
  AwardList awards = {};
  int64_t exp = 0;
  int64_t fight = 0;                 // its number, if it may be shared
  AwardList supplies = {};           // claimed once or threefold
  std::vector<std::string> lines;    // up to two, for a fight without a winner
  std::string gain;                  // further gain of a victory
  std::function<void()> leave = {};  // called after the battle's screen has closed
  std::vector<FightHelp> help = {};  // offered after a defeat
  FightHelp next = {};               // offered after a victory, if it has a name
  bool another = false;              // and after a defeat
  std::function<void()> over = {};   // called instead of showing the result
  bool isPast = false;               // watched later: nobody can try again from here
};

// Shows a fight from the first shell to its result. The attacker stands on the left.
class BattleScene : public BaseView {
 public:
  BattleScene(FightRecord fight, BattleEnd end);

  void back() override { skip(); }  // as the button does
  bool interruptible() const override { return false; }
  float messageDepth() const override { return 116; }  // below the round
  std::optional<SoundType> music() const override { return SoundType::Battle; }
  void fit() override;
  void skip();
  // A button for the next fight, if there is one. The pages stay until it begins.
  Node* offerNext(Node& page) const;
  void replay();
  void leave();

  const FightRecord& fight() const { return fight_; }
  // The side whose victory or defeat is shown: the player's own, also when they were attacked, and
  // the winner's between others.
  Side side() const;
  bool won() const { return winner() == side(); }
  const BattleReport& report() const { return report_; }
  const BattleEnd& end() const { return end_; }

 private:
  Side winner() const { return fight_.winner.value_or(report_.winner); }  // the guide has no record
  void play();
  void finish();
  void showSpeed();

  FightRecord fight_;
  BattleEnd end_;
  BattleReport report_;
  Node* map_;
  Node* header_;
  BattleField* field_ = nullptr;
  Node* fog_ = nullptr;
  Subscription rounds_;
};
