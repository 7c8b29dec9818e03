// What stands in a screen by itself: the table of a party, the parachute of a prize.
#include <cmath>

#include "model/Forms.h"
#include "model/Scene.h"

namespace {

Setting evening() {
  Setting s;
  s.sun = {1.7f, 1.4f, 1.05f};
  s.sunFrom = {-0.5f, 0.9f, 0.55f};
  s.skyLight = {0.36f, 0.42f, 0.54f};
  s.groundLight = {0.26f, 0.2f, 0.14f};
  s.exposure = 0.8f;
  return s;
}

// Laid for ten, with food and drink in the middle.
Scene buildFeast(const Words&) {
  Scene scene;
  Model& m = scene.model;
  m.use(shadowGround());
  m.quad({-9, -1.25f, -9}, {-9, -1.25f, 9}, {9, -1.25f, 9}, {9, -1.25f, -9});
  m.use(kWood);
  m.lathe({0, -0.2f, 0}, {0, 1, 0}, {{3, 0}, {3.05f, 0.06f}, {3.05f, 0.15f}, {0, 0.2f}}, 64);
  for (int i = 0; i < 4; ++i) {
    const float a = 0.78f + i * 1.5708f;
    m.block({std::cos(a) * 2, -1.25f, std::sin(a) * 2}, {0.26f, 1.1f, 0.26f}, 1, 1);
  }
  m.use(paint({206, 194, 164}, 0.05f));
  m.lathe({0, 0, 0}, {0, 1, 0}, {{2.6f, 0}, {2.6f, 0.02f}, {0, 0.02f}}, 64);
  m.use(kRedPaint);
  m.lathe({0, 0.021f, 0}, {0, 1, 0}, {{2.45f, 0}, {2.45f, 0.004f}, {2.36f, 0.004f}}, 64);
  for (int i = 0; i < 10; ++i) {
    const float a = 1.5708f + i * 0.62832f;
    const Vector place{std::cos(a) * 2, 0.03f, std::sin(a) * 2};
    m.use(paint({232, 228, 214}, 0.6f));
    m.lathe(place, {0, 1, 0},
            {{0.16f, 0}, {0.3f, 0.05f}, {0.28f, 0.055f}, {0.16f, 0.02f}, {0, 0.02f}}, 24);
    m.use(paint(i % 2 ? Colour{150, 84, 40} : Colour{176, 118, 56}, 0.3f));
    m.ball(place + Vector{0, 0.07f, 0}, {0.15f, 0.09f, 0.12f}, 12);
    m.use(kSilverMetal);
    m.lathe(place * 0.86f + Vector{std::sin(a) * 0.36f, 0, -std::cos(a) * 0.36f}, {0, 1, 0},
            {{0.07f, 0}, {0.09f, 0.2f}, {0.07f, 0.19f}, {0, 0.05f}}, 14);
  }
  const auto stand = [&m](const char* name, Vector where, float turn, float size) {
    m.join(thing(name).model, where + Vector{0, 0.03f, 0}, turn, size);
  };
  stand("pot", {0, 0, 0}, 20, 0.75f);
  stand("lamp", {-1.05f, 0, -0.2f}, -30, 0.62f);
  stand("whisky", {0.75f, 0, -0.45f}, 10, 0.5f);
  stand("whisky", {1.05f, 0, 0.1f}, 50, 0.5f);
  stand("can", {-0.6f, 0, 0.65f}, 0, 0.34f);
  stand("can", {0.55f, 0, 0.7f}, 80, 0.34f);
  scene.camera = {{0, -0.35f, 0}, 90, 24, 22, 6.6f};
  scene.setting = evening();
  scene.setting.sun = {0.95f, 0.85f, 0.8f};
  scene.setting.lamps.push_back({{-1.05f, 0.9f, 0.1f}, {3.4f, 2.2f, 1}, 3.6f});
  return scene;
}
const SceneKind feastScene("feast", buildFeast);

Scene buildParachute(const Words&) {
  Scene scene;
  Model& m = scene.model;
  constexpr int panels = 12;
  const auto rim = [](int i) {
    const float a = i * 6.28319f / panels;
    return Vector{std::cos(a), 0, std::sin(a)};
  };
  for (int i = 0; i < panels; ++i) {
    m.use(worn(paint(i % 2 ? kRed : Colour{222, 210, 178}, 0.15f)));
    for (int k = 0; k < 7; ++k) {  // from the rim to the top
      const auto at = [&](int side, int step) {
        const float a = step * 0.2244f;
        return rim(side) * std::cos(a) + Vector{0, 0.72f * std::sin(a), 0};
      };
      m.quad(at(i, k), at(i + 1, k), at(i + 1, k + 1), at(i, k + 1));
    }
    m.use(paint({70, 60, 46}));
    m.tube(rim(i), {0, -1.15f, 0}, 0.012f, 4);
  }
  scene.isFitted = true;
  scene.camera.turn = 82;
  scene.camera.tilt = 6;
  scene.setting = evening();
  return scene;
}
const SceneKind parachuteScene("parachute", buildParachute);

const Family feast("feast", [](const Picture& p) {
  return modelled("feast", {0, 0, double(p.width), double(p.height)});
});
const Family parachute("parachute", [](const Picture& p) {
  return modelled("parachute", {0, 0, double(p.width), double(p.height)});
});

}  // namespace
