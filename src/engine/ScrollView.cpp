#include "engine/ScrollView.h"

#include <algorithm>

#include "engine/Ticker.h"

namespace {

// Each a rate: the share that is lost in a short time, divided by that time.
constexpr float kFriction = 4;  // slows a glide
constexpr float kSpring = 12;   // pulls the content back from beyond an end
constexpr float kBrake = 36;    // slows a glide beyond an end
constexpr float kMeasure = 30;  // smooths the measured speed of the finger

constexpr float kSlowest = 70;    // speed at which a glide ends: a list that looks still takes taps
constexpr float kStretch = 0.4f;  // how far beyond its end a list follows the finger

float kept(float rate, float seconds) {
  return std::exp(-rate * seconds);
}

}  // namespace

ScrollView::ScrollView() : inner_(&make<Node>("inner")) {
  setTouchable(true);
  setClipping(true);
}

Vec2 ScrollView::end() const {
  return {std::max(0.f, inner_->size().width - size().width),
          std::max(0.f, inner_->size().height - size().height)};
}

Vec2 ScrollView::inside(Vec2 offset) const {
  const Vec2 last = end();
  return {std::clamp(offset.x, 0.f, last.x), std::clamp(offset.y, 0.f, last.y)};
}

void ScrollView::setInnerSize(Size inner) {
  inner_->setSize({std::max(inner.width, size().width), std::max(inner.height, size().height)});
  move(inside(offset_));
}

void ScrollView::setSize(Size size) {
  Panel::setSize(size);
  setInnerSize(inner_->size());
}

void ScrollView::scrollTo(Vec2 offset) {
  moving_.end();
  move(inside(offset));
  finger_ = offset_;
}

void ScrollView::move(Vec2 offset) {
  const bool moved = offset != offset_;
  offset_ = offset;
  inner_->setPosition({-offset.x, size().height - inner_->size().height + offset.y});
  if (moved) scrolled_();
}

void ScrollView::show(Rect part) {
  const float top = inner_->size().height - part.y - part.height;
  const auto fit = [](float offset, float from, float length, float view) {
    return from < offset ? from : std::max(offset, from + length - view);
  };
  scrollTo({fit(offset_.x, part.x, part.width, size().width),
            fit(offset_.y, top, part.height, size().height)});
}

bool ScrollView::scrolls(Vec2 way) const {
  const bool across = std::abs(way.x) > std::abs(way.y);
  if (direction_ == (across ? Direction::Vertical : Direction::Horizontal)) return false;
  return (across ? end().x : end().y) > 0;
}

void ScrollView::grab() {
  const Vec2 allowed = inside(offset_);
  finger_ = allowed + (offset_ - allowed) * (1 / kStretch);
  way_ = speed_ = {};
  moving_ = ticker().everyFrame([this](float seconds) { measure(seconds); });
}

void ScrollView::drag(Vec2 from, Vec2 to) {
  const Transform local = toScreen().inverse();
  Vec2 way = local(from) - local(to);
  way.y = -way.y;
  if (direction_ == Direction::Vertical) way.x = 0;
  if (direction_ == Direction::Horizontal) way.y = 0;
  way_ = way_ + way;
  finger_ = finger_ + way;
  const Vec2 allowed = inside(finger_);
  move(bounce_ ? allowed + (finger_ - allowed) * kStretch : allowed);
}

void ScrollView::measure(float seconds) {
  if (seconds <= 0) return;
  const float old = kept(kMeasure, seconds);
  speed_ = speed_ * old + std::exchange(way_, {}) * ((1 - old) / seconds);
}

void ScrollView::release() {
  moving_ = ticker().everyFrame([this](float seconds) { glide(seconds); });
}

void ScrollView::glide(float seconds) {
  speed_ = speed_ * kept(kFriction, seconds);
  Vec2 next = offset_ + speed_ * seconds;
  const Vec2 allowed = inside(next);
  if (next != allowed) {
    speed_ = speed_ * kept(kBrake, seconds);
    next = bounce_ ? allowed + (next - allowed) * kept(kSpring, seconds) : allowed;
  }
  const bool rests = speed_.length() < kSlowest && (next - allowed).length() < 0.5f;
  move(rests ? allowed : next);
  if (rests) moving_.end();
}
