#pragma once

#include <cmath>

#include "engine/Sprite.h"
#include "engine/Ticker.h"

// Dust that drifts over a place while players look around in it, then settles: the screen is at
// rest again.
class Dust : public Node {
 public:
  explicit Dust(Size ground) {
    constexpr int kPuffs = 4;
    constexpr float kDrifting = 9;
    for (int i = 0; i < kPuffs; ++i) {
      auto& puff = make<Sprite>("Resources/common/particle/dust.png");
      puff.setScale({4.5f + float(i % 2), 2.2f});
      puff.setOpacity(0);
    }
    // Not an animation, for which a script would wait.
    keep(ticker().everyFrame([this, ground, past = 0.f](float seconds) mutable {
      past += seconds;
      for (int i = 0; i < kPuffs; ++i) {
        Node& puff = *children()[size_t(i)];
        const float left = (0.1f + 0.25f * float(i)) * ground.width;
        puff.setPosition(
            {left + (18 + 5 * float(i)) * past, ground.height * (i % 2 ? 0.34f : 0.5f)});
        const float strength = std::sin(float(M_PI) * std::min(1.f, past / kDrifting));
        puff.setOpacity(uint8_t(150 * strength));
      }
      if (past >= kDrifting) remove();
    }));
  }
};
