#include "engine/Ticker.h"

#include <algorithm>
#include <limits>

Subscription Ticker::add(Task task) {
  auto held = std::make_shared<Task>(std::move(task));
  tasks_.push_back(held);
  return Subscription(std::move(held));
}

Subscription Ticker::everyFrame(std::function<void(float)> step) {
  return add({.step = std::move(step), .then = {}});
}

Subscription Ticker::after(float seconds, std::function<void()> then) {
  return add(
      {.step = {}, .then = std::move(then), .left = std::max(seconds, 0.f), .passing = true});
}

Subscription Ticker::every(float seconds, std::function<void()> then) {
  return add({.step = {}, .then = std::move(then), .left = seconds, .period = seconds});
}

Subscription Ticker::animate(float seconds, std::function<void(float)> show,
                             std::function<void()> then) {
  show(0);
  auto task = std::make_shared<Task>();
  task->passing = true;
  task->step = [task = task.get(), seconds, past = 0.f, show = std::move(show),
                then = std::move(then)](float dt) mutable {
    past += dt;
    const bool done = past >= seconds;
    if (done) task->passing = false;
    show(done ? 1 : past / seconds);
    if (!done) return;
    task->left = -1;  // over
    if (then) then();
  };
  tasks_.push_back(task);
  return Subscription(std::move(task));
}

void Ticker::advance(float seconds) {
  ++frame_;
  const auto tasks = tasks_;
  for (const auto& weak : tasks) {
    const auto task = weak.lock();
    if (!task || task->left < 0) continue;
    if (task->step) {
      task->step(seconds);
      continue;
    }
    task->left -= seconds;
    if (task->left > 0) continue;
    task->left = task->period > 0 ? std::max(task->left + task->period, 0.f) : -1;
    task->passing = false;
    task->then();
  }
  std::erase_if(tasks_, [](const auto& weak) {
    const auto task = weak.lock();
    return !task || task->left < 0;
  });
}

float Ticker::idleFor() const {
  float idle = std::numeric_limits<float>::infinity();
  for (const auto& weak : tasks_) {
    if (const auto task = weak.lock()) idle = std::min(idle, task->step ? 0.f : task->left);
  }
  return idle;
}

bool Ticker::moving() const {
  return std::any_of(tasks_.begin(), tasks_.end(), [](const auto& weak) {
    const auto task = weak.lock();
    return task && task->passing;
  });
}

Ticker& ticker() {
  static Ticker instance;
  return instance;
}

float part(float seconds, float from, float length) {
  return std::clamp((seconds - from) / length, 0.f, 1.f);
}

float easeOut(float t) {
  return 1 - (1 - t) * (1 - t) * (1 - t);
}
float easeInOut(float t) {
  return t * t * (3 - 2 * t);
}
float easeOutBack(float t) {
  const float u = t - 1;
  return 1 + u * u * (2.7f * u + 1.7f);
}
