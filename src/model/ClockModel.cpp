#include "model/ClockModel.h"

#include <algorithm>
#include <vector>

#include "engine/Ticker.h"
#include "manager/Game.h"
#include "widget/ViewStack.h"

namespace {

constexpr Time kSpread = 30;  // seconds over which the players' requests are spread
constexpr Time kLeastPause = 10;

std::vector<Wait::IsOver>& waits() {
  static std::vector<Wait::IsOver> all;
  return all;
}

// Whatever begins anew or is paid by the day, does so at a full hour.
Time nextHour(Time time) {
  return (time / hours(1) + 1) * hours(1);
}

// The server's clock may be a second behind.
bool isWaitOver(Time now) {
  return std::ranges::any_of(waits(),
                             [&](auto isOver) { return isOver(user().player(), now - 1); });
}

}  // namespace

Wait::Wait(IsOver isOver) {
  waits().push_back(isOver);
}

ClockModel::ClockModel(bool isServerShared)
    : switched_(user().onSwitch([this] { seen_ = shown_ = user().now(); })),
      clock_(ticker().every(1,
                            [this, isServerShared] {
                              const auto id = static_cast<int64_t>(user().commander().id);
                              look(isServerShared ? id % kSpread : 0);
                            })),
      topChanged_(views().onTopChange([this] { look(0); })) {}

void ClockModel::look(Time delay) {
  const Time now = user().now();
  seen_ = std::min(seen_, now);  // the clock may have been set back
  shown_ = std::min(shown_, now);
  if (user().commander().id == PlayerId{}) return;
  if (now > nextHour(shown_)) {
    shown_ = now;
    user().tellClock();
  }
  if (requests().pending() || !views().interruptible()) return;
  const bool turned = now > nextHour(seen_) + delay;
  if (!turned && (now < seen_ + kLeastPause || !isWaitOver(now))) return;
  seen_ = now;
  requests().tell("state.refresh");
  user().tellTime();
  if (turned && views().top()) views().top()->resumed();  // rankings begin anew as well
}
