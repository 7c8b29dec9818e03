// Rooms of the command post, each from a line of art/places.txt that begins with "room".
#include <cmath>

#include "model/Props.h"
#include "model/Scene.h"
#include "model/Things.h"
#include "model/Vehicles.h"

namespace {

// A table under a lamp with things on it, a wall with a map behind: room day|night THING...
Scene buildRoom(const Words& words) {
  Scene scene;
  Model& m = scene.model;
  const bool isNight = words.at(0) == "night", isTop = words.size() > 1 && words[1] == "top";
  Material floor = pattern(Pattern::Planks, {98, 70, 46}, {78, 56, 38}, {}, 0.9f);
  Material table = pattern(Pattern::Planks, {146, 98, 58}, {124, 82, 48}, {}, 0.8f);
  table.shine = 0.35f;
  m.use(table);
  m.box({0, -0.15f, 0}, {isTop ? 30.f : 13.f, 0.3f, isTop ? 20.f : 7.f});
  if (!isTop) {
    m.use(floor);
    m.quad({-30, -5, 16}, {30, -5, 16}, {30, -5, -9}, {-30, -5, -9});
    m.use(pattern(Pattern::Planks, {112, 106, 78}, {98, 92, 68}, {}, 1.7f));
    m.quad({-30, -5, -8}, {30, -5, -8}, {30, 14, -8}, {-30, 14, -8});
    m.use(paint({88, 62, 40}, 0.2f));
    m.box({0, 4.2f, -7.9f}, {11, 6.6f, 0.3f});
    m.use(pattern(Pattern::Ground, {206, 188, 138}, {142, 156, 98}, {112, 142, 150},
                  3.4f));  // the wall map
    m.box({0, 4.2f, -7.75f}, {10.4f, 6, 0.2f});
    m.use(paint({190, 40, 28}, 0.2f));
    for (int i = 0; i < 9; ++i) {
      m.place({-3.6f + i * 0.8f, 3.6f + 1.1f * std::sin(i * 0.9f), -7.6f}, 0, 1,
              40 * std::cos(i * 0.9f));
      m.box({}, {0.6f, 0.12f, 0.05f});
    }
    m.place({});
    for (const float x : {-9.5f, 9.5f}) {  // shelves with files
      m.use(table);
      m.box({x, 1.5f, -7.3f}, {5, 13, 1.2f});
      for (int row = 0; row < 4; ++row)
        for (int i = 0; i < 9; ++i) {
          const Colour backs[] = {{120, 48, 36}, {62, 78, 60}, {52, 70, 92}, {150, 118, 66}};
          m.use(paint(backs[int(random(i + int(x), row) * 3.99f)], 0.2f));
          const float high = 1.6f + 0.6f * random(i, row + 9);
          m.box({x - 2 + i * 0.5f, -1.6f + row * 2.9f + high / 2, -6.8f}, {0.42f, high, 0.8f});
        }
    }
  }
  // The map on the table, then the things around its middle.
  m.use(pattern(Pattern::Ground, {214, 196, 146}, {152, 164, 106}, {122, 148, 150},
                isTop ? 5.f : 1.8f));
  m.box({0, 0.02f, isTop ? 0.f : 0.5f}, {isTop ? 24.f : 7.5f, 0.05f, isTop ? 14.f : 4.4f});
  const float places[][2] = {{-3.9f, -1}, {3.7f, -0.8f}, {-1.4f, 1},  {1.6f, 1.2f},
                             {0, -1.4f},  {-4.8f, 1.6f}, {4.9f, 1.5f}};
  size_t next = 0;
  for (size_t i = isTop ? 2 : 1; i < words.size() && next < std::size(places); ++i) {
    Thing object = thing(words[i], colour("brass"));
    const float size = object.isFlat ? 1.1f : 1.35f, spread = isTop ? 2.3f : 1;
    const Vector p{places[next][0] * spread, 0.05f, places[next][1] * spread * (isTop ? 1.6f : 1)};
    m.join(object.model, p, 30 * (random(int(i), 3) - 0.5f), size);
    if (words[i] == "lamp")
      scene.setting.lamps.push_back({p + Vector{0, 1, 0.5f}, light({255, 190, 108}) * 4, 9});
    ++next;
  }
  Setting& s = scene.setting;
  s.sun = isNight ? Vector{0.3f, 0.34f, 0.46f} : Vector{1.5f, 1.2f, 0.8f};
  s.sunFrom = {-0.7f, 0.8f, 0.6f};
  s.skyLight = isNight ? Vector{0.2f, 0.21f, 0.27f} : Vector{0.4f, 0.4f, 0.42f};
  s.groundLight = {0.2f, 0.15f, 0.1f};
  s.lamps.push_back({{0, 6, 2}, light({255, 196, 120}) * (isNight ? 2.6f : 1.2f), 15});
  s.exposure = 1.1f;
  s.brush = 1;
  scene.camera =
      isTop ? Camera{{0, 0, 0}, 90, 62, 30, 24} : Camera{{0, 1.6f, 0}, 90, 17, 14, 13.5f};
  return scene;
}
const SceneKind room("room", buildRoom);

// The tank hall: a lit platform between crates and tools, on which a chosen tank is shown.
Scene buildHall(const Words& words) {
  Scene scene;
  Model& m = scene.model;
  Setting& s = scene.setting;
  Material floor = pattern(Pattern::Ground, {104, 104, 96}, {86, 86, 80}, {122, 116, 102}, 5);
  floor.shine = 0.5f;
  floor.wear = 0;
  m.use(floor);
  m.quad({-24, 0, 20}, {24, 0, 20}, {24, 0, -13}, {-24, 0, -13});
  m.use(paint({196, 152, 48}, 0.3f));  // lines on the floor
  for (const float x : {-9.f, 9.f}) m.box({x, 0.01f, 3}, {0.28f, 0.03f, 32});
  Material steel = metal({122, 126, 118}, 0.45f);
  steel.wear = 1;
  m.use(steel);  // platform
  m.lathe({}, {0, 1, 0}, {{7.4f, 0}, {7.2f, 0.45f}, {6.7f, 0.5f}, {0, 0.5f}}, 64);
  m.use(metal({214, 160, 72}, 0.7f));
  m.lathe({0, 0.46f, 0}, {0, 1, 0}, {{7, 0}, {7, 0.1f}, {6.7f, 0.1f}, {6.7f, 0}}, 64);
  m.use(lamp({255, 206, 120}, 3));
  for (int i = 0; i < 28; ++i)
    m.ball({std::cos(i * 0.2244f) * 7.32f, 0.24f, std::sin(i * 0.2244f) * 7.32f},
           {0.14f, 0.1f, 0.14f}, 8);

  m.use(pattern(Pattern::Planks, {92, 98, 76}, {78, 84, 66}, {}, 1.6f));
  m.quad({-24, 0, -13}, {24, 0, -13}, {24, 16, -13}, {-24, 16, -13});
  for (const float side : {-1.f, 1.f})
    m.quad({side * 17, 0, -13}, {side * 17, 0, 20}, {side * 17, 16, 20}, {side * 17, 16, -13});
  m.use(lamp({110, 140, 160}, 0.6f));  // high windows
  for (int i = 0; i < 7; ++i) m.box({-15 + i * 5.f, 8.4f, -12.9f}, {3.6f, 2.6f, 0.1f});
  Material beam = metal({96, 70, 52}, 0.3f);
  beam.wear = 1;
  m.use(beam);
  for (int i = 0; i < 8; ++i) m.box({-17.5f + i * 5.f, 8, -12.6f}, {0.5f, 16, 0.7f});
  for (const float y : {6.4f, 10.4f}) m.box({0, y, -12.5f}, {36, 0.5f, 0.6f});
  for (const float z : {-8.f, -1.f})
    for (int i = 0; i < 12; ++i) {  // roof trusses
      const float x = -18 + i * 3.f;
      m.tube({x, 10.8f, z}, {x + 3, 10.8f, z}, 0.14f, 6);
      m.tube({x, 12.4f, z}, {x + 3, 12.4f, z}, 0.14f, 6);
      m.tube({x, 10.8f, z}, {x + 1.5f, 12.4f, z}, 0.09f, 5);
      m.tube({x + 1.5f, 12.4f, z}, {x + 3, 10.8f, z}, 0.09f, 5);
    }
  for (const float side : {-1.f, 1.f}) {
    m.use(paint({150, 34, 26}, 0.1f));  // banners with a star
    m.prism({{side * 7.5f - 1.2f, 10, 0},
             {side * 7.5f + 1.2f, 10, 0},
             {side * 7.5f + 1.2f, 4.4f, 0},
             {side * 7.5f, 3.6f, 0},
             {side * 7.5f - 1.2f, 4.4f, 0}},
            -12, 0.1f);
    m.join(thing("star", {}).model, {side * 7.5f, 6.4f, -11.9f}, 0, 0.9f);
    addCrates(m, {side * 11.5f, 0, -9}, 3);
    addCrates(m, {side * 13.5f, 0, -6.5f}, 5);
    m.join(thing("shell", {}).model, {side * 10.2f, 0, -6.2f}, 0, 1.3f);
    addDrums(m, {side * 13.5f - 1, 0, -2.5f}, 6, 4);
    m.join(thing("engine", {}).model, {side * 12.4f, 0, 2}, 40, 1.8f);
    for (const float z : {-7.f, 1.f}) {
      const Vector p{side * 5.2f, 9, z};
      m.use(metal({70, 72, 66}, 0.4f));
      m.tube(p, p + Vector{0, 3, 0}, 0.05f, 5);
      m.lathe(p, {0, 1, 0}, {{1.1f, 0}, {0.5f, 0.5f}, {0, 0.6f}}, 18);
      m.use(lamp({255, 220, 150}, 6));
      m.ball(p + Vector{0, 0.05f, 0}, {0.5f, 0.2f, 0.5f}, 10);
      s.lamps.push_back({p, light({255, 204, 132}) * 2.6f, 15});
    }
  }
  if (words.size() > 1) addTankVehicle(m, words[1], {0, 0.5f, 0}, -58);
  s.lamps.push_back({{0, 8, 3}, light({255, 214, 150}) * 3.4f, 13});
  s.sun = {0.5f, 0.52f, 0.56f};
  s.sunFrom = {-0.4f, 0.8f, 0.4f};
  s.skyLight = {0.2f, 0.22f, 0.25f};
  s.groundLight = {0.14f, 0.12f, 0.1f};
  s.haze = {0.26f, 0.24f, 0.2f};
  s.hazeFrom = 22;
  s.hazeTo = 80;
  s.brush = 1;
  s.exposure = words.empty() ? 1.1f : std::stof(words[0]);
  scene.camera = {{0, 2.7f, 0}, 90, 13, 22, 22};
  return scene;
}
const SceneKind hall("hall", buildHall);

}  // namespace
