#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/Subscription.h"
#include "engine/Widget.h"
#include "rules/AwardEntry.h"

// A button that can be held: a tap does it once, a finger that stays on it goes on doing it. A
// refusal, a question or any other screen that opens meanwhile ends that, and so does stop(), or
// the loss of half the silver or of a sum that would be asked about if it were a single price; only
// cards that train tanks may all go at once. What it has cost is told then. Players who only tap
// are told once.
class Repeater {
 public:
  Repeater(Widget& button, std::function<void()> act);
  ~Repeater() { end(); }
  Repeater(const Repeater&) = delete;

  // Call it where players would want to stop: the next time would cost something else, or what was
  // advised is reached. A new touch goes on.
  void stop();

  // Whether a finger goes on doing something just now. What ends that is told in a line, which asks
  // for no tap.
  static bool isActing() { return acting_; }
  // Whether that finger has already done what a tap does: only the next time may be one too many.
  static bool isRepeating();
  static void stopActing() {
    if (acting_) acting_->stop();
  }

 private:
  using Purse = std::map<AwardType, int64_t>;
  static AwardList spentSince(const Purse& before);
  void follow(const Touch& touch);
  void finish(const std::string& hint = "");
  void end();

  inline static Repeater* acting_ = nullptr;

  const std::function<void()> act_;
  int beats_ = 0;  // since the finger came
  int taps_ = 0;
  Purse before_;  // when the finger came
  Subscription running_, refused_, covered_, telling_, failing_;
};
