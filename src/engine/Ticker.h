#pragma once

#include <functional>

#include "engine/Subscription.h"

// Timers and animations. While there are none, the game draws nothing and sleeps.
class Ticker {
 public:
  // Called each frame with the seconds since the last one.
  [[nodiscard]] Subscription everyFrame(std::function<void(float)> step);

  // Called once, after that many seconds.
  [[nodiscard]] Subscription after(float seconds, std::function<void()> then);

  // Called every so many seconds; a clock that counts down each second doesn't keep the game awake.
  [[nodiscard]] Subscription every(float seconds, std::function<void()> then);

  // Calls `show` with 0 to 1 over that many seconds, then `then`. A node that animates is an
  // animation's owner: node.keep(ticker().animate(...)).
  [[nodiscard]] Subscription animate(float seconds, std::function<void(float)> show,
                                     std::function<void()> then = {});

  void advance(float seconds);
  uint64_t frame() const { return frame_; }  // how many there have been

  // Seconds until the next callback: 0 while something is animated, infinite without timers.
  float idleFor() const;

  // Whether an animation runs or a one-time call is due soon: a script waits for these.
  bool moving() const;

 private:
  struct Task {
    std::function<void(float)> step;  // called in each frame; empty for a timer
    std::function<void()> then;       // called after `left` seconds
    float left = 0, period = 0;
    bool passing = false;  // ends by itself
  };
  Subscription add(Task task);

  std::vector<std::weak_ptr<Task>> tasks_;
  uint64_t frame_ = 0;
};

Ticker& ticker();

// How far a part of an animation has come that begins at `from`, from 0 to 1.
float part(float seconds, float from, float length);

// Curves for animations: 0 to 1 gives 0 to 1.
float easeOut(float t);
float easeInOut(float t);
float easeOutBack(float t);  // overshoots a little, then returns
