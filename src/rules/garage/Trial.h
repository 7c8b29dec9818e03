#pragma once

#include "rules/AwardEntry.h"
#include "rules/Player.h"
#include "rules/Time.h"
#include "rules/battle/Battle.h"

class Tables;

// A copy of a player's state, to try out what would strengthen the formation and what that costs.
//
//   Trial trial(tables, player, now);
//   trial.pay({{20'000, AwardType::Silver}});
//   trial.player().edit<Garage>().tanks.at(tank).level += 2;
//   fightPower(trial.formation())
class Trial {
 public:
  Trial(const Tables& tables, const Player& player, Time now);

  Player& player() { return player_; }
  void pay(const AwardList& price);

  const AwardList& paid() const { return paid_; }
  int payments() const { return payments_; }
  Formation formation() const;
  void undo();  // all since the beginning

 private:
  const Tables& tables_;
  const Time now_;
  Player player_;
  AwardList paid_;
  int payments_ = 0;
};
