#include "model/TankParts.h"

#include <cmath>
#include <numbers>

namespace {

Material painted(Colour colour) {
  return worn(paint(colour, 0.3f));
}

template <int grade>
void gun(Thing& t, Colour colour) {
  Model& m = t.model;
  constexpr float thick = 0.75f + 0.1f * grade;
  constexpr float end = 1.1f + 0.17f * grade;  // of the barrel, from the breech
  const Vector breech{-0.8f, 0.35f, 0}, axis{1, 0.34f, 0};
  m.use(kSteel);
  m.lathe(breech, axis,
          {{0, 0},
           {0.26f, 0},
           {0.26f, 0.5f},
           {0.19f * thick, 0.56f},
           {0.16f * thick, 0.55f * end},
           {0.11f * thick, 0.55f * end + 0.06f},
           {0.1f * thick, end},
           {0.05f, end}},
          24);
  // Muzzle brakes came with the stronger charges.
  for (int i = 0; i < grade - 2; ++i) {
    const float at = end - 0.02f + 0.16f * i, r = 0.17f * thick;
    m.lathe(breech, axis, {{0.09f, at - 0.06f}, {r, at}, {r, at + 0.1f}, {0.07f, at + 0.12f}}, 24);
  }
  m.use(painted(colour));
  m.block({-0.5f, 0, 0}, {0.75f, 0.62f, 0.72f}, 0.7f, 0.8f);
  if (grade >= 4)
    m.lathe(breech, axis, {{0.2f, 0.52f}, {0.24f, 0.56f}, {0.22f, 0.86f}, {0.14f, 0.9f}}, 24);
  m.use(grade == 5 ? kGoldMetal : kBrassMetal);
  m.lathe({-0.45f, 0.38f, 0.36f}, {0, 0, 1}, {{0.2f, 0}, {0.2f, 0.07f}, {0, 0.08f}}, 18);
  if (grade == 5)
    m.lathe(breech, axis, {{0.18f, 1.02f}, {0.2f, 1.04f}, {0.2f, 1.14f}, {0.1f, 1.16f}}, 24);
}

template <int grade>
void round(Model& m, Vector foot, Vector axis, float size, Colour colour) {
  constexpr float wide = grade == 1 ? 0.82f : 1;
  m.use(kBrassMetal);
  m.lathe(foot, axis,
          {{0, 0},
           {size * 0.2f * wide, 0},
           {size * 0.2f * wide, size * 0.04f},
           {size * 0.17f * wide, size * 0.06f},
           {size * 0.175f * wide, size * 0.82f},
           {size * 0.14f * wide, size * 0.92f}},
          24);
  // From the blunt solid shot to the thin core that leaves its sleeve.
  constexpr float tip = 1.32f + 0.07f * grade, shoulder = grade == 5 ? 0.07f : 0.12f;
  m.use(grade == 1 ? kIron : painted(colour));
  m.lathe(foot, axis,
          {{size * 0.14f * wide, size * 0.9f},
           {size * 0.145f * wide, size * 1.12f},
           {size * shoulder * wide, size * 1.28f},
           {size * 0.5f * shoulder, size * (tip - 0.07f)},
           {0, size * tip}},
          24);
  if (grade < 3) return;
  m.use(grade == 5 ? kGoldMetal : kSteel);
  m.lathe(foot, axis,
          {{size * 0.15f, size * 0.98f}, {size * 0.16f, size}, {size * 0.155f, size * 1.08f}}, 24);
}

// One more of them with each grade, up to four.
template <int grade>
void shells(Thing& t, Colour colour) {
  Model& m = t.model;
  round<grade>(m, {-0.42f, 0, 0}, {0, 1, 0}, 1, colour);
  if (grade >= 2) round<grade>(m, {0.05f, 0, 0.1f}, {0, 1, 0}, 1, colour);
  if (grade >= 4) round<grade>(m, {-0.17f, 0, -0.4f}, {0, 1, 0}, 1.08f, colour);
  if (grade != 2) round<grade>(m, {0.95f, 0.2f, 0.45f}, {-0.95f, 0.05f, 0.3f}, 0.95f, colour);
}

std::vector<Vector> scaled(std::vector<Vector> outline, float factor) {
  for (Vector& point : outline) point = Vector{0, 0.7f, 0} + (point - Vector{0, 0.7f, 0}) * factor;
  return outline;
}

// A riveted sheet, then plates of more and more layers.
template <int grade>
void armour(Thing& t, Colour colour) {
  Model& m = t.model;
  t.isFlat = true;
  const std::vector<Vector> sheet = {{-0.62f, 1.25f, 0},
                                     {0.62f, 1.25f, 0},
                                     {0.62f, 0.15f, 0},
                                     {-0.62f, 0.15f, 0}},
                            cut = {{-0.42f, 1.35f, 0}, {0.42f, 1.35f, 0}, {0.66f, 1.1f, 0},
                                   {0.66f, 0.3f, 0},   {0.42f, 0.05f, 0}, {-0.42f, 0.05f, 0},
                                   {-0.66f, 0.3f, 0},  {-0.66f, 1.1f, 0}},
                            shield = {{-0.62f, 1.35f, 0}, {0.62f, 1.35f, 0}, {0.62f, 0.62f, 0},
                                      {0.4f, 0.25f, 0},   {0, 0, 0},         {-0.4f, 0.25f, 0},
                                      {-0.62f, 0.62f, 0}};
  const auto& outline = grade == 1 ? sheet : grade == 2 ? cut : shield;
  if (grade == 5) {
    m.use(kGoldMetal);
    m.prism(scaled(outline, 1.14f), -0.08f, 0.2f, 0.05f);
  }
  m.use(grade == 1 ? painted(colour) : kSteel);
  m.prism(outline, 0, 0.28f, 0.07f);
  if (grade > 1) {
    m.use(painted(colour));
    m.prism(scaled(outline, 0.76f), 0.12f, 0.12f, 0.03f);
  }
  m.use(grade == 1 ? kIron : kBrassMetal);
  for (const Vector& corner : scaled(outline, grade == 1 ? 0.78f : 0.88f)) {
    m.ball({corner.x, corner.y, 0.14f}, {0.06f, 0.06f, 0.05f}, 10);
  }
  if (grade == 3) {
    m.use(kSteel);
    for (const float y : {0.6f, 0.9f}) m.box({0, y, 0.2f}, {0.7f, 0.12f, 0.08f});
  }
  m.use(grade == 5 ? kGoldMetal : kBrassMetal);
  if (grade >= 4) ridgedStar(m, {0, 0.75f, 0.18f}, grade == 5 ? 0.38f : 0.3f, 0.1f);
}

void cylinder(Model& m, Vector foot, Vector axis, float size) {
  m.use(kIron);
  m.lathe(foot, axis,
          {{size * 0.15f, 0},
           {size * 0.15f, size * 0.1f},
           {size * 0.18f, size * 0.12f},
           {size * 0.15f, size * 0.14f},
           {size * 0.18f, size * 0.2f},
           {size * 0.15f, size * 0.22f},
           {size * 0.18f, size * 0.28f},
           {size * 0.14f, size * 0.32f},
           {size * 0.14f, size * 0.44f},
           {0, size * 0.46f}},
          14);
}

// In line, longer in line, radial, two banks, and two banks with a supercharger.
template <int grade>
void engine(Thing& t, Colour colour) {
  Model& m = t.model;
  const Material copper = worn(metal({190, 104, 62}, 0.6f));
  if (grade == 3) {
    t.isFlat = true;
    for (int i = 0; i < 9; ++i) {
      const float angle = i * 2 * std::numbers::pi_v<float> / 9;
      const Vector out{std::sin(angle), std::cos(angle), 0};
      cylinder(m, Vector{0, 0.7f, 0} + out * 0.3f, out, 1.05f);
      m.use(copper);
      m.tube(Vector{0, 0.7f, 0.2f} + out * 0.22f, Vector{0, 0.7f, 0.16f} + out * 0.66f, 0.035f, 8);
    }
    m.use(painted(colour));
    m.lathe({0, 0.7f, -0.1f}, {0, 0, 1},
            {{0.34f, 0}, {0.34f, 0.3f}, {0.22f, 0.42f}, {0.07f, 0.45f}, {0.07f, 0.6f}, {0, 0.6f}},
            26);
    return;
  }
  constexpr int count = grade == 1 ? 3 : grade == 5 ? 5 : 4;
  constexpr float step = grade == 5 ? 0.27f : 0.33f;
  m.use(painted(colour));
  m.block({0, 0, 0}, {count * step + 0.12f, 0.62f, 0.72f}, 1, 0.8f);
  const float first = -step * (count - 1) / 2;
  for (const float side : {-1.f, 1.f}) {
    if (grade < 3 && side < 0) continue;
    const float lean = grade < 3 ? 0 : side;
    for (int i = 0; i < count; ++i) {
      const Vector p{first + i * step, 0.5f, lean * 0.2f}, up{0, 1, lean * 0.75f};
      cylinder(m, p, up, grade < 3 ? 1.3f : 1);
      m.use(copper);
      m.tube(p + up * 0.2f, p + Vector{0, -0.1f, side * 0.42f}, 0.045f, 8);
    }
  }
  if (grade == 5) {
    m.use(kGoldMetal);
    m.tube({first, 0.86f, 0}, {-first, 0.86f, 0}, 0.13f, 18);
    m.lathe({-first + 0.1f, 0.84f, 0}, {1, 0, 0},
            {{0.2f, 0}, {0.28f, 0.08f}, {0.2f, 0.18f}, {0, 0.2f}}, 22);
  }
  m.use(grade == 5 ? kGoldMetal : kRedPaint);
  m.lathe({count * step / 2 + 0.06f, 0.36f, 0}, {1, 0, 0},
          {{0.3f, 0}, {0.3f, 0.08f}, {0.1f, 0.1f}, {0.1f, 0.2f}, {0, 0.2f}}, 22);
}

constexpr Colour kUsual{104, 108, 62};

}  // namespace

const ThingMakers& tankParts() {
  static const ThingMakers all = {
      // The parts as such, of no piece in particular.
      {"gun", [](Thing& t, Colour) { gun<4>(t, kUsual); }},
      {"shell", [](Thing& t, Colour) { shells<3>(t, kRed); }},
      {"armour", [](Thing& t, Colour) { armour<4>(t, kUsual); }},
      {"engine",
       [](Thing& t, Colour) {
         engine<4>(t, {118, 126, 130});
       }},
      {"gun_1", gun<1>},
      {"gun_2", gun<2>},
      {"gun_3", gun<3>},
      {"gun_4", gun<4>},
      {"gun_5", gun<5>},
      {"shell_1", shells<1>},
      {"shell_2", shells<2>},
      {"shell_3", shells<3>},
      {"shell_4", shells<4>},
      {"shell_5", shells<5>},
      {"armour_1", armour<1>},
      {"armour_2", armour<2>},
      {"armour_3", armour<3>},
      {"armour_4", armour<4>},
      {"armour_5", armour<5>},
      {"engine_1", engine<1>},
      {"engine_2", engine<2>},
      {"engine_3", engine<3>},
      {"engine_4", engine<4>},
      {"engine_5", engine<5>},
  };
  return all;
}
