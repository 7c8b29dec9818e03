#include "view/battle/Spray.h"

#include <algorithm>
#include <cmath>

#include "engine/Canvas.h"
#include "engine/Pictures.h"

namespace {

constexpr float kRadians = 0.0174533f;

// From 0 to 1, always the same for a number.
float scattered(int number) {
  const float far = std::sin(float(number) * 12.9898f) * 43758.547f;
  return far - std::floor(far);
}

}  // namespace

Spray::Spray(const SprayLook& look) : look_(look), picture_(pictures().get(look.picture)) {
  for (int i = 0; i < look.count; ++i) {
    const float angle = kRadians * (look.angle + look.spread * (scattered(i) - 0.5f));
    flights_.push_back(
        {{std::cos(angle), std::sin(angle)}, look.reach * (0.35f + 0.65f * scattered(i + 50))});
  }
}

void Spray::goOn(Ticker& time) {
  isEndless_ = true;
  keep(time.everyFrame([this](float seconds) { show(now_ + seconds); }));
}

void Spray::blow(float seconds) {
  constexpr float kStep = 0.05f;  // it is slow: more frames would only cost power
  constexpr float kFading = 3;
  left_ = seconds;
  if (blowing_) return;
  isEndless_ = true;
  blowing_ = ticker().every(kStep, [this, strength = 0.f]() mutable {
    left_ -= kStep;
    const bool isOver = left_ <= 0 || (parent() && !parent()->shown());
    strength = std::clamp(strength + (left_ > kFading ? kStep : -kStep) / kFading, 0.f, 1.f);
    setVisible(!isOver && strength > 0);
    setOpacity(uint8_t(255 * strength));
    show(now_ + kStep);
    if (isOver) blowing_.end();
  });
}

void Spray::drawSelf(Canvas& canvas, const Transform& transform, Color tint) {
  const Size size = picture_.size;
  for (int i = 0; i < look_.count; ++i) {
    float t = (now_ - look_.apart * float(i) / float(look_.count)) / look_.seconds;
    if (isEndless_) t -= std::floor(t);
    if (t <= 0 || t >= 1) continue;
    const auto& [along, reach] = flights_[size_t(i)];
    const Vec2 place = along * (reach * easeOut(t)) + Vec2{0, look_.rise * t * t};
    const float scale = look_.first + (look_.last - look_.first) * t;
    const float thin = look_.isStreak ? scale * 0.16f : scale;
    const Vec2 right = look_.isStreak ? along : Vec2{1, 0};
    Color color = look_.color;
    color.a = uint8_t(float(color.a) * std::min(1.f, t * 8) * (1 - t * t));
    canvas.picture(picture_, {0, 0, size.width, size.height},
                   {-size.width / 2, -size.height / 2, size.width, size.height},
                   transform * Transform{right.x * scale, right.y * scale, -right.y * thin,
                                         right.x * thin, place.x, place.y},
                   color * tint);
  }
}
