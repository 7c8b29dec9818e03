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

// Lets open screens follow the clock. At each full hour, at which some day turns, they show at once
// what their state tells of it, such as today's attempts, and the server is asked what else has
// come; when a wait is over, as well. The clients of a shared server spread these requests, but one
// whose player opens a screen asks at once.
class ClockModel {
 public:
  explicit ClockModel(bool isServerShared);

 private:
  void look(Time delay);

  Time seen_ = 0;   // the player's state is up to this time
  Time shown_ = 0;  // and the screens show what it meant then
  Subscription switched_, clock_, topChanged_;
};
