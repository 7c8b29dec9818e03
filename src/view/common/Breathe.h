#pragma once

#include <cmath>

#include "engine/Node.h"
#include "engine/Ticker.h"

// Animates a person's picture: it breathes, and first leans forward as if about to speak.
inline Subscription breathe(Node& figure) {
  const Vec2 size = figure.scale();
  const Vec2 foot = figure.position() - Vec2{0, figure.anchor().y * figure.size().height * size.y};
  return ticker().everyFrame([&figure, size, foot, time = 0.f](float seconds) mutable {
    time += seconds;
    const float leans = std::exp(-7 * time) * std::cos(11 * time);
    const float high = size.y * (1 - 0.05f * leans + 0.007f * std::sin(2.2f * time));
    figure.setScale({size.x * (1 - 0.035f * leans), high});
    figure.setPosition(foot + Vec2{0, figure.anchor().y * figure.size().height * high});
  });
}
