#include "engine/DoubleTap.h"

#include "engine/Ticker.h"
#include "engine/Widget.h"

namespace {

constexpr float kDoubleTap = 0.35f;  // seconds between its taps at most
// From the answer to the end of a pair of taps. Who taps two or three times a second means each
// one.
constexpr float kPair = 0.15f;

bool isSamePlace(Vec2 one, Vec2 other) {
  return (one - other).length() < 48;
}

}  // namespace

// What only keeps touches from the screen, as while an answer is awaited, isn't tapped on purpose.
void DoubleTap::begins(const Widget* hit, Vec2 place) {
  const std::string name = hit ? hit->name() : "";
  const bool isNext =
      goesOn_ && hit && hit->hasClick() && name == rowOn_ && isSamePlace(place, began_);
  row_ = isNext ? row_ + 1 : 1;
  rowOn_ = name;
  began_ = place;
  goesOn_ = ticker().every(kDoubleTap, [this] { goesOn_.end(); });
}

bool DoubleTap::isLate(const Widget* hit, Vec2 place) const {
  if (!moment_) return false;
  if (!place_) return true;
  return isSamePlace(place, *place_) && !(hit && again_ == hit->name());
}

void DoubleTap::tapped(const Widget& widget, Vec2 place) {
  place_ = place;
  again_ = widget.name();
  wait(kDoubleTap);
}

void DoubleTap::changed() {
  goesOn_.end();
  if (!moment_) place_.reset();  // no tap has led here
  again_.reset();
  wait(kDoubleTap);
}

void DoubleTap::interrupted() {
  moment_.end();
  changed();
}

void DoubleTap::done() {
  const bool tapsOn = goesOn_ && row_ > 2 && again_ == rowOn_;
  if (!place_ || tapsOn) return;
  again_.reset();
  // Who has had to wait for it may just be trying again.
  wait(moment_ ? kPair : kDoubleTap);
}

void DoubleTap::wait(float seconds) {
  moment_ = ticker().every(seconds, [this] { moment_.end(); });
}
