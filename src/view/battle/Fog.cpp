#include "view/battle/Fog.h"

#include <cmath>

#include "engine/Sprite.h"
#include "engine/Ticker.h"

namespace {
constexpr Size kSight{2000, 1000};
}

Fog::Fog() : Node("fog") {
  constexpr Color kHaze{176, 188, 200, 76}, kBank{224, 230, 236};
  auto& haze = make<Panel>();
  haze.setFill(kHaze);
  haze.setSize(kSight);
  haze.setPosition({-kSight.width / 2, -kSight.height / 2});
  constexpr int kBanks = 9;
  for (int i = 0; i < kBanks; ++i) {
    auto& bank = make<Sprite>("Resources/battle/light.png");
    bank.setScale({9.f + float(i % 3), 2.6f + 0.5f * float(i % 2)});
    bank.setColor(kBank);
    bank.setOpacity(uint8_t(96 + 16 * (i % 3)));
    const float height = -320 + 80 * float(i), start = 430 * float(i * 5 % kBanks);
    bank.keep(ticker().everyFrame([&bank, height, start, i, time = 0.f](float seconds) mutable {
      time += seconds;
      const float way = start + time * (14 + 5 * float(i % 4));
      bank.setPosition({std::fmod(way, 2 * kSight.width) - kSight.width, height});
    }));
  }
}
