#include "engine/ScrollView.h"

#include <algorithm>
#include <chrono>

#include "engine/Ticker.h"

namespace {

constexpr float kFriction = 4;      // the share of its speed that a glide loses in a second
constexpr float kSlowest = 15;      // then it rests
constexpr float kSpring = 12;       // how quickly it comes back from beyond its end

uint32_t milliseconds() {
  using namespace std::chrono;
  return uint32_t(duration_cast<std::chrono::milliseconds>(steady_clock::now().time_since_epoch()).count());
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
  scrollTo(offset_);
}

void ScrollView::setSize(Size size) {
  Panel::setSize(size);
  setInnerSize(inner_->size());
}

void ScrollView::scrollTo(Vec2 offset) {
  gliding_.end();
  move(inside(offset));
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
  if (direction_ == Direction::Both) return true;
  if (across != (direction_ == Direction::Horizontal)) return false;
  return bounce_ || (across ? end().x : end().y) > 0;
}

void ScrollView::touched(const Touch& touch) {
  const uint32_t now = milliseconds();
  if (touch.phase == Touch::Phase::Began) {
    gliding_.end();
    grabbed_ = offset_;
    last_ = touch.position;
    speed_ = {};
    lastTime_ = now;
    return;
  }
  if (touch.phase == Touch::Phase::Moved) {
    Vec2 way = touch.start - touch.position;
    way.y = -way.y;
    if (direction_ == Direction::Vertical) way.x = 0;
    if (direction_ == Direction::Horizontal) way.y = 0;
    const Vec2 wanted = grabbed_ + way, allowed = inside(wanted);
    move(bounce_ ? allowed + (wanted - allowed) * 0.4f : allowed);
    const float dt = std::max(1u, now - lastTime_) / 1000.f;
    const Vec2 step = last_ - touch.position;
    speed_ = speed_ * 0.4f + Vec2{step.x / dt, -step.y / dt} * 0.6f;
    last_ = touch.position;
    lastTime_ = now;
    return;
  }
  if (now - lastTime_ > 80) speed_ = {};  // the finger rested before it left
  if (direction_ == Direction::Vertical) speed_.x = 0;
  if (direction_ == Direction::Horizontal) speed_.y = 0;
  if (speed_.length() > kSlowest || inside(offset_) != offset_) {
    gliding_ = ticker().everyFrame([this](float dt) { glide(dt); });
  }
}

void ScrollView::glide(float dt) {
  speed_ = speed_ * std::max(0.f, 1 - kFriction * dt);
  Vec2 next = offset_ + speed_ * dt;
  const Vec2 allowed = inside(next);
  if (next != allowed) {
    speed_ = speed_ * std::max(0.f, 1 - 3 * kSpring * dt);
    next = bounce_ ? allowed + (next - allowed) * std::max(0.f, 1 - kSpring * dt) : allowed;
  }
  const bool rests = speed_.length() < kSlowest && (next - allowed).length() < 0.5f;
  move(rests ? allowed : next);
  if (rests) gliding_.end();
}
