#pragma once

#include <functional>

#include "rules/Time.h"

// The game's time. A running server knows how much time has passed: a clock that leaps is followed
// only once it has said the same for ten minutes. How long the game was gone before a start, only
// the clock can tell: until it has said the same for so long, it is believed at once when it is
// ahead. What lies before the time that was noted last has to wait.
//
// Time goes back only by more than an hour; then `SetBack` mends what was noted meanwhile. If it
// goes back by more than any time zone from what was noted before the start, or has lasted for six
// hours since, the clock must have said so for six hours. A shorter lead than an hour is waited for
// at half the speed: no day and no evening comes twice.
class GameClock {
 public:
  using Seconds = std::function<Time()>;
  // `passed` counts from any moment, whatever the clock shows. Without it the clock is always
  // believed at once: tests and scripts set the time.
  GameClock(Seconds clock, Seconds passed) : clock_(std::move(clock)), passed_(std::move(passed)) {}
  // Also while the machine sleeps, unlike std::chrono::steady_clock.
  static Time passedOnMachine();

  // Goes on from what was noted last: how far the game had come, and its lead at that time.
  void start(Time latest, Time lead);
  Time now();
  // How far the game is ahead of the clock, give or take a minute.
  Time lead() const { return time_ - last_ - said_; }

 private:
  Seconds clock_, passed_;
  Time time_ = 0;        // when it was asked for last,
  Time last_ = 0;        // after so many seconds
  Time followed_ = 0;    // the clock that the game follows, as its distance to those seconds
  Time said_ = 0;        // what the clock has said lately, in the same way,
  Time since_ = 0;       // and from when on
  Time sure_ = 0;        // as `followed_`: what was noted before the start, or has lasted long
  bool isSure_ = false;  // whether the clock has ever said the same for long enough
};
