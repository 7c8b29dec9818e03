#include "view/common/Air.h"

#include "view/battle/Spray.h"
#include "widget/ViewStack.h"

namespace {

constexpr float kWhile = 24;

constexpr SprayLook kChimney{.picture = SprayLook::smoke,
                             .count = 16,
                             .seconds = 9,
                             .apart = 9,
                             .angle = 60,
                             .spread = 16,
                             .reach = 48,
                             .rise = 130,
                             .first = 0.2f,
                             .last = 1.3f,
                             .color = {255, 255, 255, 210}};
constexpr SprayLook kWind{.picture = SprayLook::dust,
                          .count = 4,
                          .seconds = 16,
                          .apart = 16,
                          .angle = 3,
                          .spread = 8,
                          .reach = 620,
                          .rise = 40,
                          .first = 2.2f,
                          .last = 5,
                          .color = {240, 228, 204, 235}};

void add(Node& ground, const SprayLook& look, Vec2 from) {
  auto& spray = ground.make<Spray>(look);
  spray.setPosition(from);
  spray.setVisible(false);
  const auto begin = [&spray] {
    if (views().top() && spray.parent()->standsIn(*views().top())) spray.blow(kWhile);
  };
  spray.keep(views().onTopChange(begin));
}

}  // namespace

void letSmokeRise(Node& ground, Vec2 from) {
  add(ground, kChimney, from);
}

void letDustDrift(Node& ground) {
  const Size size = ground.size();
  for (const Vec2 from : {Vec2{-0.1f, 0.2f}, {0.25f, 0.42f}, {0.5f, 0.12f}}) {
    add(ground, kWind, {from.x * size.width, from.y * size.height});
  }
}
