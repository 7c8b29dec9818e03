#pragma once

#include "engine/Subscription.h"
#include "rules/Player.h"
#include "rules/Time.h"

// A wait that the server ends: true once it is over and the server hasn't told what came of it.
//
//   const Wait training{trainingIsDue};
class Wait {
 public:
  using IsOver = bool (*)(const Player& player, Time now);
  explicit Wait(IsOver isOver);
};

// Lets open screens follow the clock: asks the server what has come at each full hour, at which
// some day turns, and when a wait is over. A client whose player opens a screen then asks at once;
// the others spread their requests.
class ClockModel {
 public:
  ClockModel();

 private:
  void look(Time delay);

  Time seen_ = 0;  // the player's state is up to this time
  Subscription switched_, clock_, topChanged_;
};
