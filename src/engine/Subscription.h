#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

// A registered callback, removed when this object is destroyed. Keep it in a member of the object
// that the callback uses.
class Subscription {
 public:
  Subscription() = default;
  explicit Subscription(std::shared_ptr<void> listener) : listener_(std::move(listener)) {}

  void end() { listener_.reset(); }
  explicit operator bool() const { return listener_ != nullptr; }

 private:
  std::shared_ptr<void> listener_;
};

// An event. Listeners may subscribe, unsubscribe and destroy each other while it is delivered.
template <class... Args>
class Signal {
 public:
  using Listener = std::function<void(Args...)>;

  [[nodiscard]] Subscription listen(Listener listener);

  bool isHeard() const {
    return std::any_of(listeners_.begin(), listeners_.end(),
                       [](const auto& listener) { return !listener.expired(); });
  }

  void operator()(Args... args) const {
    const auto listeners = listeners_;
    for (const auto& weak : listeners) {
      if (const auto listener = weak.lock()) (*listener)(args...);
    }
  }

 private:
  std::vector<std::weak_ptr<Listener>> listeners_;
};

template <class... Args>
Subscription Signal<Args...>::listen(Listener listener) {
  auto held = std::make_shared<Listener>(std::move(listener));
  std::erase_if(listeners_, [](const auto& weak) { return weak.expired(); });
  listeners_.push_back(held);
  return Subscription(std::move(held));
}

extern template class Signal<>;  // compiled once: many files use it
