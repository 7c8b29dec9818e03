#include "model/TankGuns.h"

#include <algorithm>
#include <cmath>

#include "model/TankGear.h"
#include "model/TankLoad.h"

namespace {
const Material kFloor = paint({52, 54, 48}, 0.1f);
}

void addBarrel(Model& m, const TankPlan& tank, const Material& coat, Vector root, float barrel,
               float rise) {
  const float reach = barrel - std::min(12.f, barrel * 0.4f);  // the rest is inside
  const float r = tank.calibre * 0.0068f + 0.32f;
  const Vector along = unit({1, rise, 0});
  m.use(coat);
  const bool hasBrake = tank.has("brake");
  m.lathe(root, along,
          {{r * 1.9f, -1},
           {r * 1.8f, reach * 0.06f},
           {r * 1.45f, reach * 0.12f},
           {r * 1.3f, reach * 0.3f},
           {r * 1.1f, reach * 0.32f},
           {r, reach * (hasBrake ? 0.88f : 0.97f)},
           {r * (hasBrake ? 1 : 1.16f), reach * (hasBrake ? 0.9f : 0.972f)},
           {r * (hasBrake ? 1 : 1.16f), reach},
           {r * 0.62f, reach}},
          18);
  if (hasBrake) {
    const float s = reach * 0.88f, l = std::max(r * 4.5f, reach * 0.09f);
    m.lathe(root + along * s, along,
            {{r, 0},
             {r * 1.75f, l * 0.12f},
             {r * 1.75f, l * 0.38f},
             {r * 1.05f, l * 0.42f},
             {r * 1.05f, l * 0.58f},
             {r * 1.6f, l * 0.62f},
             {r * 1.5f, l},
             {r * 0.6f, l}},
            18);
  }
  m.use(kOpening);
  m.lathe(root + along * (reach + (hasBrake ? r * 0.2f : -0.1f)), along,
          {{r * 0.65f, 0.15f}, {0, 0.15f}}, 14);
}

// What closes the opening that the gun comes out of.
void addMantlet(Model& m, const TankPlan& tank, const Material& coat, Mantlet kind, Vector place,
                float high, float wide) {
  const float gun = tank.calibre * 0.0068f + 0.32f;
  m.use(coat);
  switch (kind) {
    case Mantlet::Plate: {  // bent round the turret
      const auto shield = [&](float y, float size) {
        const float z = wide / 2 * size, x = place.x + gun + 1;
        return std::vector<Vector>{{x, y, -z * 0.6f},    {x, y, z * 0.6f},      {x - 1.6f, y, z},
                                   {x - wide / 2, y, z}, {x - wide / 2, y, -z}, {x - 1.6f, y, -z}};
      };
      m.loft(shield(place.y - high / 2, 0.9f), shield(place.y - high * 0.2f, 1));
      m.loft(shield(place.y - high * 0.2f, 1), shield(place.y + high / 2, 0.88f));
      break;
    }
    case Mantlet::Roll:
      m.lathe(place - Vector{0, 0, wide / 2}, {0, 0, 1},
              {{0, 0},
               {high * 0.34f, 0},
               {high * 0.48f, wide * 0.12f},
               {high * 0.48f, wide * 0.88f},
               {high * 0.34f, wide},
               {0, wide}},
              20);
      break;
    case Mantlet::Ball:
      m.ball(place, {gun + 2.2f, high * 0.5f, wide * 0.5f}, 18);
      break;
    case Mantlet::Collar:
      m.lathe(place, {1, 0, 0},
              {{wide * 0.5f, -2}, {wide * 0.48f, 0.6f}, {wide * 0.3f, 3}, {gun * 1.9f, 6}}, 20);
      break;
    case Mantlet::Slot:
      m.use(kOpening);
      m.box(place, {1, high, wide});
      m.use(coat);
      m.box(place, {2, high * 0.7f, wide * 0.6f});
      break;
  }
}

void addHatch(Model& m, const Material& coat, Vector where, float radius, float high) {
  m.use(coat);
  m.lathe(
      where - Vector{0, 0.3f, 0}, {0, 1, 0},
      {{radius, 0}, {radius * 0.96f, high + 0.3f}, {radius * 0.8f, high + 0.6f}, {0, high + 0.7f}},
      18);
  if (high < 1) return;
  m.use(kOpening);
  for (int i = 0; i < 7; ++i) {
    const float t = i * 0.9f;
    m.box(where + Vector{std::cos(t) * radius * 0.96f, high * 0.5f, std::sin(t) * radius * 0.96f},
          {radius * 0.2f, radius * 0.2f, radius * 0.2f});
  }
}

void addTurret(Model& m, const TankPlan& tank, const Material& coat, Vector foot, float top,
               float size) {
  const TankTurret& turret = tankTurret(tank.turret);
  const float a = size / 2, b = a * turret.width,
              above = turret.isOpen ? 3 : turret.cupola.radius * a * 0.8f,
              h = top - above - foot.y;  // the top is that of the cupola or the machine gun
  const auto around = [&](const Level& level, float inner = 1) {
    std::vector<Vector> ring;
    const float share = level.size * inner;
    const auto point = [&](const Corner& p, float side) {
      ring.push_back(
          foot + Vector{(p.x * share + level.shift) * a, level.height * h, p.z * share * b * side});
    };
    for (const Corner& p : turret.plan) point(p, 1);
    for (auto p = turret.plan.rbegin(); p != turret.plan.rend(); ++p) point(*p, -1);
    return ring;
  };
  m.use(coat);
  m.lathe(foot - Vector{0, 0.6f, 0}, {0, 1, 0}, {{b * 0.94f, 0}, {b * 0.94f, 1.4f}}, 28);
  std::vector<std::vector<Vector>> rings;
  for (const Level& level : turret.levels) rings.push_back(around(level));
  if (turret.isCast)
    m.skin(rings);
  else
    for (size_t i = 0; i + 1 < rings.size(); ++i) m.loft(rings[i], rings[i + 1]);
  const Level& roof = turret.levels.back();
  if (turret.isOpen) {
    m.use(kFloor);
    const Level inside{roof.shift, roof.height + 0.01f, roof.size};
    m.loft(around(inside, 0.88f), around(inside, 0.86f));
    m.use(kTrack);
    m.block(foot + Vector{a * 0.2f, h - 1, 0}, {a * 0.9f, 2, b * 0.4f}, 0.9f, 0.7f);  // breech
    const Vector post = foot + Vector{-a * 0.8f, h, 0};
    m.tube(post, post + Vector{0, 2.4f, 0}, 0.3f, 8);
    m.box(post + Vector{0, 2.6f, 0}, {4, 0.9f, 0.8f});
    m.tube(post + Vector{2, 2.7f, 0}, post + Vector{8, 3.4f, 0}, 0.25f, 8);
  }
  if (turret.hasBin) {
    m.use(coat);
    m.block(foot + Vector{-a * 1.06f, h * 0.2f, 0}, {a * 0.3f, h * 0.6f, b * 1.1f}, 0.9f, 0.95f);
  }

  // The turret's front at the height of the gun.
  float front = 0;
  constexpr float gun = 0.46f;
  for (size_t i = 0; i + 1 < turret.levels.size(); ++i) {
    const Level &low = turret.levels[i], &high = turret.levels[i + 1];
    if (low.height > gun || high.height < gun) continue;
    const float t = (gun - low.height) / (high.height - low.height), from = low.shift + low.size,
                to = high.shift + high.size;
    front = (from + (to - from) * t) * a;
  }
  const Vector root = foot + Vector{front, h * gun, 0};
  addMantlet(m, tank, coat, turret.mantlet, root, h * 0.62f, b * 2 * turret.mantletWidth);
  addBarrel(m, tank, coat, root + Vector{0.8f, 0, 0}, tank.barrel);

  const auto onRoof = [&](float x, float z) {
    return foot + Vector{x * a, h * roof.height, z * b};
  };
  if (const auto& [x, z, radius] = turret.cupola; radius > 0) {
    addHatch(m, coat, onRoof(x, z), radius * a, radius * a * 0.6f);
    if (z != 0) addHatch(m, coat, onRoof(x, -z), radius * a * 0.8f, 0.3f);
  } else if (!turret.isOpen && size > 13) {
    for (const float z : {-0.36f, 0.36f}) addHatch(m, coat, onRoof(-0.1f, z), b * 0.27f, 0.3f);
  }
  addTurretLoad(m, tank, {turret, foot, a, b, h}, coat);
  Material aerial = kTrack;
  aerial.isFitted = false;
  m.use(aerial);
  if (tank.has("aerial"))
    m.tube(onRoof(-0.7f, 0.4f) - Vector{0, 0.5f, 0}, onRoof(-0.95f, 0.4f) + Vector{0, h * 1.2f, 0},
           0.13f, 5);
}
