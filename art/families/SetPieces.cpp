// What lies or stands in a screen by itself: the table of a party, a prize's parachute, dice.
#include <cmath>
#include <vector>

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

// The pips of a face, from -1 to 1 along both its sides.
std::vector<Vector> pips(int number) {
  constexpr Vector places[] = {{},         {-1, -1, 0}, {1, 1, 0}, {-1, 1, 0},
                               {1, -1, 0}, {-1, 0, 0},  {1, 0, 0}};
  return {places + (number % 2 ? 0 : 1), places + 1 + number / 2 * 2};
}

void addDie(Model& m, Vector where, float turn, int number) {
  constexpr float half = 0.5f, round = 0.13f;
  Model die;
  Material bone = paint({226, 212, 176}, 0.7f);
  bone.wear = 0.3f;
  die.use(bone);
  const Vector corner{half + 0.08f, half + 0.08f, half + 0.08f};
  die.sculpt(corner * -1, corner, 0.04f, [](Vector p) {
    const auto out = [](float v) { return std::fabs(v) - half + round; };
    const Vector q{out(p.x), out(p.y), out(p.z)};
    return length({std::fmax(q.x, 0.f), std::fmax(q.y, 0.f), std::fmax(q.z, 0.f)}) +
           std::fmin(std::fmax(q.x, std::fmax(q.y, q.z)), 0.f) - round;
  });
  const auto mark = [&die](int shown, Vector face, Vector u, Vector v) {
    die.use(shown == 1 || shown == 4 ? kRedPaint : kDark);
    for (const Vector& p : pips(shown))
      die.lathe(face * (half - 0.01f) + (u * p.x + v * p.y) * 0.25f, face,
                {{shown == 1 ? 0.15f : 0.1f, 0}, {shown == 1 ? 0.14f : 0.09f, 0.015f}, {0, 0.015f}},
                18);
  };
  const bool isEnd = number == 1 || number == 6, isMiddle = number == 3 || number == 4;
  mark(number, {0, 1, 0}, {1, 0, 0}, {0, 0, 1});
  mark(isEnd ? 2 : 1, {0, 0, 1}, {1, 0, 0}, {0, 1, 0});
  mark(isMiddle ? 2 : 3, {1, 0, 0}, {0, 1, 0}, {0, 0, 1});
  m.join(die, where + Vector{0, half, 0}, turn);
}

// One that shows a number, or without one several on a table.
Scene buildDice(const Words& words) {
  Scene scene;
  Model& m = scene.model;
  scene.setting = evening();
  if (!words.empty()) {
    addDie(m, {}, 12, std::stoi(words[0]));
    scene.isFitted = true;
    scene.leastSpan = 1.5f;  // with room for its shadow
    scene.camera.turn = 90;
    scene.camera.tilt = 58;
    return scene;
  }
  scene.setting.exposure = 0.6f;
  m.use(kWood);
  m.box({0, -0.1f, 0}, {16, 0.2f, 12});
  addDie(m, {-1.2f, 0, 0.5f}, 24, 5);
  addDie(m, {0.35f, 0, 0.9f}, -18, 6);
  addDie(m, {-0.3f, 0, -0.7f}, 50, 4);
  m.use(kLeather);
  m.lathe({1.9f, 0, -0.5f}, {0, 1, 0},
          {{0.55f, 0}, {0.72f, 1.5f}, {0.76f, 1.55f}, {0.66f, 1.55f}, {0.5f, 0.2f}, {0, 0.2f}}, 32);
  m.use(kBrassMetal);
  m.lathe({1.9f, 1.2f, -0.5f}, {0, 1, 0}, {{0.69f, 0}, {0.72f, 0.1f}, {0.69f, 0.14f}}, 32);
  scene.camera = {{0.3f, 0.4f, 0}, 82, 38, 9, 6};
  return scene;
}
const SceneKind diceScene("dice", buildDice);

const Family dice("dice", [](const Picture& p) {
  const double w = p.width, h = p.height;
  const std::string number = p.argument(0, "");
  const std::string shadow =
      svg("<radialGradient id='under'><stop offset='.6' stop-opacity='.6'/><stop offset='1' "
          "stop-opacity='0'/></radialGradient><ellipse cx='$' cy='$' rx='$' ry='$' "
          "fill='url(#under)'/>",
          w * 0.54, h * 0.58, w * 0.46, h * 0.42);
  return (number.empty() ? "" : shadow) + modelled("dice " + number, {0, 0, w, h});
});
const Family feast("feast", [](const Picture& p) {
  return modelled("feast", {0, 0, double(p.width), double(p.height)});
});
const Family parachute("parachute", [](const Picture& p) {
  return modelled("parachute", {0, 0, double(p.width), double(p.height)});
});

}  // namespace
