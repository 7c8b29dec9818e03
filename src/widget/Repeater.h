#pragma once

#include <functional>

#include "engine/Subscription.h"
#include "engine/Widget.h"

// A button that can be held: a tap does it once, a finger that stays on it goes on doing it. A
// refusal, a question or any other screen that opens meanwhile ends that, and so does stop().
// Players who only tap are told once.
class Repeater {
 public:
  Repeater(Widget& button, std::function<void()> act);
  ~Repeater() { stop(); }
  Repeater(const Repeater&) = delete;

  // Call it where the next time would cost something that players must not lose unawares.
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
  void follow(const Touch& touch);

  inline static Repeater* acting_ = nullptr;

  const std::function<void()> act_;
  int beats_ = 0;  // since the finger came
  int taps_ = 0;
  Subscription running_, refused_, covered_, telling_, failing_;
};
