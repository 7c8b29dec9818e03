#pragma once

#include <functional>

#include "engine/Subscription.h"
#include "rules/Commander.h"
#include "rules/Player.h"

// The player's own state, as the server last told it. Screens read it and never change it.
class UserInfoModel {
 public:
  const Player& player() const { return player_; }
  const Commander& commander() const;
  template <class Section>
  const Section& get() const {
    return player_.get<Section>();
  }

  // The server's time. It stands still during a frame: an event that runs in one line hasn't ended
  // in the next.
  Time now() const { return clock() + clockLag_; }
  int64_t amount(AwardType resource) const { return amountOf(player_, resource, now()); }

  // Called after each answer that changed the state, and when time alone has changed what it means.
  [[nodiscard]] Subscription onChange(std::function<void()> listener) {
    return changed_.listen(std::move(listener));
  }
  // Called before that when another commander plays from now on, as after a change of district, or
  // is still to be created: what a model remembers was about the one before.
  [[nodiscard]] Subscription onSwitch(std::function<void()> listener) {
    return switched_.listen(std::move(listener));
  }
  // Something is counted anew from now on, which the state as it is tells already.
  void tellClock() { changed_(); }
  // Called when something begins anew or has come by waiting, such as a new day. Listeners of
  // onChange() are told as well.
  [[nodiscard]] Subscription onTime(std::function<void()> listener) {
    return timePassed_.listen(std::move(listener));
  }
  void tellTime() {
    timePassed_();
    changed_();
  }
  // Called with the commander's state before the rise.
  [[nodiscard]] Subscription onLevelUp(std::function<void(const Commander& before)> listener) {
    return rose_.listen(std::move(listener));
  }

 private:
  friend class Requests;
  explicit UserInfoModel(std::function<Time()> clock) : clock_(std::move(clock)) {}
  void setTime(Time time) { clockLag_ = time - clock(); }
  Time clock() const;
  void replace(const Json& state);
  void apply(const Json& changes);
  void tellChange(PlayerId before);

  Player player_;
  std::function<Time()> clock_;
  mutable Time time_ = 0;
  mutable uint64_t frame_ = ~0ull;  // in which that was
  Time clockLag_ = 0;
  Signal<> changed_, switched_, timePassed_;
  Signal<const Commander&> rose_;
};
