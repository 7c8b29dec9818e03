#include "model/OpenGuns.h"

#include <algorithm>

#include "model/TankGear.h"
#include "model/TankGuns.h"
#include "model/TankLoad.h"

namespace {

const Material kFloor = paint({58, 58, 48}, 0.1f), kCase = metal({190, 146, 72}, 0.6f),
               kHead = metal({96, 98, 92}, 0.5f);

// Breech, cradle and the cylinders that catch the recoil, around a barrel that begins at the root.
void addMounting(Model& m, const TankPlan& tank, const Material& coat, Vector root, float rise) {
  const float r = tank.calibre * 0.0068f + 0.32f, guide = std::min(tank.barrel * 0.3f, r * 12);
  const Vector along = unit({1, rise, 0}), up = unit(cross({0, 0, 1}, along));
  m.use(kTrack);
  m.tube(root - along * (r * 9), root - along * (r * 4), r * 2.1f, 14);
  m.use(coat);
  m.tube(root - along * (r * 5), root + along, r * 1.7f, 14);
  m.tube(root - along * (r * 4) + up * (r * 2.1f), root + along * guide + up * (r * 2.1f), r * 0.6f,
         12);
  m.tube(root - along * (r * 4) - up * (r * 2.2f), root + along * (guide * 0.8f) - up * (r * 2),
         r * 0.9f, 12);
  addBarrel(m, tank, coat, root, tank.barrel, rise);
}

void addCrew(Model& m, const TankPlan& tank, Vector belt, float turnDegrees) {
  if (!tank.has("wreck")) addCrewman(m, belt, turnDegrees);
}

void addShells(Model& m, const TankPlan& tank, Vector foot, int count) {
  if (tank.has("wreck")) return;
  const float r = std::min(tank.calibre * 0.0065f + 0.35f, 1.5f);
  for (int i = 0; i < count; ++i) {
    const Vector p = foot + Vector{-i * r * 2.2f, 0, 0};
    m.use(kCase);
    m.tube(p, p + Vector{0, r * 4, 0}, r, 10);
    m.use(kHead);
    m.lathe(p + Vector{0, r * 4, 0}, {0, 1, 0}, {{r, 0}, {r * 0.8f, r * 1.4f}, {0, r * 2.8f}}, 10);
  }
}

// Walls round the gun and its crew, without a roof.
void addFightingRoom(Model& m, const TankPlan& tank, const Material& coat, float place, float roof,
                     float width) {
  const float a = tank.turretLength / 2, y = roof - 0.5f, high = tank.height * 0.98f - y,
              wide = width * 0.46f, front = place + a * 0.9f, back = place - a;
  struct Post {
    float x, z, lean, high;
  };
  const Post posts[] = {{front, wide * 0.62f, high * 0.34f, 1},
                        {front - a * 0.3f, wide, high * 0.2f, 1},
                        {place - a * 0.3f, wide, 0, 0.84f},
                        {back, wide * 0.96f, -high * 0.08f, 0.66f}};
  const auto corner = [&](const Post& post, float side, bool isAbove) {
    return isAbove ? Vector{post.x - post.lean, y + high * post.high, side * post.z * 0.9f}
                   : Vector{post.x, y, side * post.z};
  };
  m.use(kFloor);
  m.box({place, y + 0.6f, 0}, {a * 1.8f, 0.3f, wide * 1.8f});
  m.use(coat);
  const auto wall = [&](const Post& p, float from, const Post& q, float to) {
    addWall(m, corner(p, from, false), corner(q, to, false), corner(q, to, true),
            corner(p, from, true));
  };
  wall(posts[0], 1, posts[0], -1);
  for (int i = 0; i < 3; ++i) {
    wall(posts[i + 1], 1, posts[i], 1);
    wall(posts[i], -1, posts[i + 1], -1);
  }
  wall(posts[3], -1, posts[3], 1);
  if (tank.has("pulpit")) {  // for the machine gun beside the gun
    const Vector stand{front - a * 0.1f, y - 2, wide * 0.74f};
    m.tube(stand, stand + Vector{0, high * 1.06f + 2, 0}, wide * 0.3f, 22);
    m.use(kFloor);
    m.tube(stand, stand + Vector{0, high * 1.06f + 2.1f, 0}, wide * 0.24f, 22);
    m.use(kTrack);
    const Vector pin = stand + Vector{0, high * 1.06f + 4, 0};
    m.tube(pin - Vector{0, 2.4f, 0}, pin, 0.3f, 8);
    m.box(pin, {5, 0.9f, 0.8f});
    m.tube(pin, pin + Vector{8, 0.6f, 0}, 0.3f, 8);
    m.use(coat);
  }
  const float rise = tank.calibre > 100 ? 0.2f : 0.04f;
  const Vector root{front - high * 0.16f, y + high * 0.58f, 0};
  m.ball(root - Vector{0.6f, 0, 0}, {3, high * 0.32f, wide * 0.34f}, 16);
  addMounting(m, tank, coat, root, rise);
  const float belt = y + high * 0.5f;
  addShells(m, tank, {place - a * 0.2f, y + 1, wide * 0.74f}, 4);
  addCrew(m, tank, {place - a * 0.3f, belt, -wide * 0.52f}, 12);
  addCrew(m, tank, {place - a * 0.62f, belt - 0.8f, wide * 0.44f}, -20);
}

// A gun on an open deck, with a spade behind that is let down to fire.
void addDeckGun(Model& m, const TankPlan& tank, const Material& coat, float place, float roof,
                float width) {
  const float a = tank.turretLength / 2, wide = width * 0.46f, l = tank.length,
              gun = std::min(roof + 6 + tank.calibre * 0.01f, tank.height * 0.9f);
  m.use(coat);
  m.tube({place, roof - 1, 0}, {place, roof + 0.8f, 0}, wide * 0.66f, 28);
  for (const float side : {-1.f, 1.f})  // the cheeks that it hangs between
    m.prism({{place - a * 0.5f, roof, 0},
             {place + a * 0.5f, roof, 0},
             {place + a * 0.2f, gun + 1.4f, 0},
             {place - a * 0.2f, gun + 1.4f, 0}},
            side * (tank.calibre * 0.016f + 1.6f), 1);
  const float rise = tank.has("raised") ? 0.5f : tank.calibre > 100 ? 0.1f : 0.03f;
  addMounting(m, tank, coat, {place + a * 0.2f, gun, 0}, rise);
  m.use(coat);
  if (tank.calibre < 120 || tank.has("shield")) {
    const float x = place + a * 0.45f, low = roof + 0.8f, high = tank.height * 0.98f;
    for (const float side : {-1.f, 1.f}) {
      const Vector in{x, 0, side * 1.8f}, out{x - a * 0.2f, 0, side * wide * 0.9f},
          back{x - a * 0.9f, 0, side * wide};
      const auto at = [](Vector p, float y) { return Vector{p.x, y, p.z}; };
      addWall(m, at(in, low), at(out, low), at(out, high), at(in, high), -0.6f * side);
      addWall(m, at(out, low), at(back, low), at(back, high - 2), at(out, high), -0.6f * side);
    }
  }
  if (tank.calibre >= 120) {
    for (const float side : {-1.f, 1.f}) {
      m.use(coat);
      m.tube({-l * 0.44f, roof * 0.5f, side * wide * 0.7f}, {-l * 0.54f, roof, side * wide * 0.6f},
             0.8f, 8);
    }
    m.place({-l * 0.54f, roof, 0}, 0, 1, 12);
    m.box({}, {1, roof * 0.5f, wide * 1.9f});
    m.place({});
  }
  addShells(m, tank, {place - a * 0.5f, roof, wide * 0.84f}, 3);
  addCrew(m, tank, {place - a * 0.5f, roof + 3, -wide * 0.72f}, 10);
  addCrew(m, tank, {place - a * 0.95f, roof + 2.6f, wide * 0.56f}, -24);
}

// A siege mortar between long cheeks.
void addMortar(Model& m, const TankPlan& tank, const Material& coat, float place, float roof,
               float width) {
  const float r = tank.calibre * 0.0068f + 0.32f, l = tank.length, gun = roof + r * 1.1f;
  m.use(coat);
  for (const float side : {-1.f, 1.f}) {
    const float z = side * (r * 2.1f);
    m.prism({{place - l * 0.26f, roof - 1, 0},
             {place + l * 0.26f, roof - 1, 0},
             {place + l * 0.18f, roof + r * 0.8f, 0},
             {place + 3, gun + r * 1.2f, 0},
             {place - 5, gun + r * 1.2f, 0},
             {place - l * 0.2f, roof + r * 0.5f, 0}},
            z, 2);
    m.tube({place, gun, z}, {place, gun, z + side * 2.2f}, r * 0.7f, 18);
  }
  addMounting(m, tank, coat, {place, gun, 0}, 0.62f);
  const float z = width * 0.4f;
  addCrew(m, tank, {place + l * 0.16f, roof + 2.5f, z}, 160);
  addCrew(m, tank, {place - l * 0.2f, roof + 2.5f, z}, 20);
  addCrew(m, tank, {place - l * 0.3f, roof + 2.5f, -z * 0.4f}, 0);
}

}  // namespace

void addOpenGun(Model& m, const TankPlan& tank, const Material& coat, float place, float roof,
                float width) {
  (tank.turret == "deck"     ? addDeckGun
   : tank.turret == "mortar" ? addMortar
                             : addFightingRoom)(m, tank, coat, place, roof, width);
}
