// Rooms of the command post, each from a line of art/places.txt that begins with "room".
#include <cmath>
#include <map>

#include "model/Forms.h"
#include "model/Props.h"
#include "model/Scene.h"
#include "model/Things.h"
#include "model/Vehicles.h"

namespace {

constexpr float kWall = -8;  // where the wall behind the table stands

// What stands behind the table tells whose room it is.
using BuildWall = void (*)(Scene& scene);

void addShelves(Model& m, float x, const Material& wood) {
  m.use(wood);
  m.box({x, 1.5f, -7.3f}, {5, 13, 1.2f});
}

void shine(Scene& scene, Vector where, float strength, float reach,
           Colour colour = {255, 206, 146}) {
  scene.setting.lamps.push_back({where, light(colour) * (strength * 0.72f), reach});
}

// A commander's study: a wall map between shelves of files.
void addStudy(Scene& scene) {
  Model& m = scene.model;
  m.use(pattern(Pattern::Planks, {112, 106, 78}, {98, 92, 68}, {}, 1.7f));
  m.quad({-30, -5, kWall}, {30, -5, kWall}, {30, 14, kWall}, {-30, 14, kWall});
  m.use(paint({88, 62, 40}, 0.2f));
  m.box({0, 4.2f, -7.9f}, {11, 6.6f, 0.3f});
  m.use(pattern(Pattern::Map, {206, 188, 138}, {142, 156, 98}, {112, 142, 150}, 3.4f));
  m.box({0, 4.2f, -7.75f}, {10.4f, 6, 0.2f});
  m.use(paint({190, 40, 28}, 0.2f));
  for (int i = 0; i < 9; ++i) {
    m.place({-3.6f + i * 0.8f, 3.6f + 1.1f * std::sin(i * 0.9f), -7.6f}, 0, 1,
            40 * std::cos(i * 0.9f));
    m.box({}, {0.6f, 0.12f, 0.05f});
  }
  m.place({});
  for (const float x : {-9.5f, 9.5f}) {
    addShelves(m, x, pattern(Pattern::Planks, {118, 90, 64}, {100, 76, 54}, {}, 0.8f));
    for (int row = 0; row < 4; ++row)
      for (int i = 0; i < 9; ++i) {
        const Colour backs[] = {{120, 48, 36}, {62, 78, 60}, {52, 70, 92}, {150, 118, 66}};
        m.use(paint(backs[int(random(i + int(x), row) * 3.99f)], 0.2f));
        const float high = 1.6f + 0.6f * random(i, row + 9);
        m.box({x - 2 + i * 0.5f, -1.6f + row * 2.9f + high / 2, -6.8f}, {0.42f, high, 0.8f});
      }
  }
}

// The staff's room: the front on a map as wide as the wall, between curtains.
void addFront(Scene& scene) {
  Model& m = scene.model;
  m.use(pattern(Pattern::Planks, {92, 64, 44}, {78, 54, 38}, {}, 2.4f));
  m.quad({-30, -5, kWall}, {30, -5, kWall}, {30, 14, kWall}, {-30, 14, kWall});
  m.use(pattern(Pattern::Map, {198, 184, 134}, {150, 160, 100}, {104, 136, 146}, 4.6f));
  m.box({0, 4.6f, -7.8f}, {20, 8.4f, 0.2f});
  m.use(kBrassMetal);
  for (const float y : {0.35f, 8.85f}) m.tube({-10.3f, y, -7.6f}, {10.3f, y, -7.6f}, 0.16f, 10);
  const auto front = [](float x) { return x * 0.5f + 0.9f * std::sin(x * 0.8f); };
  for (int i = 0; i < 22; ++i) {  // both sides' lines, and the advance across them
    const float y = 1 + i * 0.35f, x = front(y - 4) + 0.6f;
    for (const float side : {-1.f, 1.f}) {
      m.use(paint(side < 0 ? Colour{190, 40, 28} : Colour{44, 70, 108}, 0.2f));
      m.box({x + side * 0.3f, y, -7.65f}, {0.18f, 0.37f, 0.06f});
    }
  }
  m.use(paint({190, 40, 28}, 0.2f));
  for (const float y : {2.4f, 4.8f, 7.f}) {
    m.quad({-4.4f, y - 0.16f, -7.6f}, {-1.f, y - 0.1f, -7.6f}, {-1.f, y + 0.5f, -7.6f},
           {-4.4f, y + 0.16f, -7.6f});
    m.triangle({-1, y - 0.4f, -7.6f}, {0.3f, y + 0.3f, -7.6f}, {-1, y + 0.8f, -7.6f});
  }
  Material curtain = paint({122, 30, 26}, 0.1f);
  m.use(curtain);
  for (const float side : {-1.f, 1.f})
    for (int i = 0; i < 7; ++i)
      m.lathe({side * (10.6f + i * 0.75f), -5, -7.4f}, {0, 1, 0}, {{0.5f, 0}, {0.42f, 16}}, 12);
  for (const float x : {-6.f, 0.f, 6.f}) shine(scene, {x, 8.6f, -5}, 1.6f, 8);
}

// A dugout of concrete: pipes, cables, sets that listen.
void addBunker(Scene& scene) {
  Model& m = scene.model;
  Material concrete =
      pattern(Pattern::Ground, {112, 114, 104}, {92, 96, 90}, {124, 122, 108}, 2.2f);
  concrete.wear = 0.4f;
  m.use(concrete);
  m.quad({-30, -5, kWall}, {30, -5, kWall}, {30, 14, kWall}, {-30, 14, kWall});
  for (int i = 0; i < 6; ++i) m.box({-15 + i * 6.f, 4, -7.8f}, {1.1f, 18, 0.7f});
  m.box({0, 8.6f, -7.5f}, {40, 1, 1.4f});
  m.use(worn(paint({122, 52, 34}, 0.3f)));
  for (const float y : {7.1f, 7.6f}) m.tube({-20, y, -7.3f}, {20, y, -7.3f}, 0.17f, 10);
  m.use(kIron);
  m.tube({-20, 6.6f, -7.3f}, {20, 6.6f, -7.3f}, 0.08f, 8);
  for (const float x : {-9.f, 9.f}) {  // sets on a shelf
    m.use(kOlive);
    m.box({x, -0.2f, -7}, {4.6f, 0.2f, 1.6f});
    for (int i = 0; i < 4; ++i) {
      const Vector at{x - 1.1f + (i % 2) * 2.2f, 1 + (i / 2) * 2.1f, -7};
      m.use(i % 3 ? kOlive : kSteel);
      m.box(at, {2.1f, 2, 1.2f});
      m.use(lamp(i % 2 ? Colour{255, 190, 90} : Colour{130, 230, 150}, 1.8f));
      m.lathe(at + Vector{-0.4f, 0.35f, 0.62f}, {0, 0, 1}, {{0.36f, 0}, {0, 0.02f}}, 20);
      m.use(kDark);
      for (int k = 0; k < 3; ++k)
        m.lathe(at + Vector{-0.6f + k * 0.6f, -0.55f, 0.6f}, {0, 0, 1},
                {{0.17f, 0}, {0.15f, 0.16f}, {0, 0.17f}}, 14);
    }
  }
  for (const float x : {-4.f, 4.f}) {
    m.use(lamp({255, 214, 140}, 4));
    m.ball({x, 6, -7.1f}, {0.3f, 0.4f, 0.3f}, 14);
    shine(scene, {x, 6, -6}, 2.6f, 9);
  }
}

// A tent in the field: canvas over poles, the evening in its opening.
void addTentWall(Scene& scene) {
  Model& m = scene.model;
  Material canvas = pattern(Pattern::Ground, {134, 128, 84}, {116, 112, 74}, {146, 138, 96}, 3);
  canvas.wear = 0;
  m.use(lamp({255, 176, 104}, 0.9f));
  m.quad({-5, -5, -12}, {5, -5, -12}, {5, 14, -12}, {-5, 14, -12});
  for (int hill = 0; hill < 3; ++hill) {  // each nearer one darker
    m.use(lamp(mix({64, 66, 50}, {222, 152, 100}, 0.3 * (2 - hill)), 0.6f));
    for (int i = 0; i < 40; ++i) {
      const auto top = [&](int k) {
        const float x = -5 + k * 0.25f;
        return Vector{x, 5.2f - hill * 1.1f + 0.5f * std::sin(x * (0.7f + 0.3f * hill) + hill * 2),
                      -11.8f + 0.2f * hill};
      };
      const Vector a = top(i), b = top(i + 1);
      m.quad({a.x, -5, a.z}, {b.x, -5, b.z}, b, a);
    }
  }
  m.use(canvas);
  for (const float side : {-1.f, 1.f})
    for (int i = 0; i < 24; ++i) {  // in folds, drawn aside in the middle
      const auto edge = [&](int k, float y) {
        const float x = 0.7f + k * 0.65f + (k < 5 ? (5 - k) * 0.22f * std::fabs(y - 7) / 6 : 0);
        return Vector{side * x, y, kWall + (k % 2 ? 0.28f : 0.f)};
      };
      for (const auto& [low, high] : {std::pair{-5.f, 2.f}, {2.f, 7.f}, {7.f, 14.f}})
        m.quad(edge(i, low), edge(i + 1, low), edge(i + 1, high), edge(i, high));
    }
  m.use(kWood);
  for (const float x : {-8.f, 8.f}) m.tube({x, -5, -7}, {x, 14, -7}, 0.22f, 10);
  m.tube({-20, 7.8f, -7}, {20, 7.8f, -7}, 0.18f, 10);
  for (const float x : {-5.6f, 5.6f}) {
    m.use(kIron);
    m.tube({x, 7.8f, -6.8f}, {x, 6.9f, -6.8f}, 0.04f, 6);
    m.lathe({x, 5.7f, -6.8f}, {0, 1, 0}, {{0.4f, 0}, {0.4f, 0.15f}, {0.1f, 1.2f}, {0, 1.2f}}, 14);
    m.use(lamp({255, 206, 120}, 4));
    m.ball({x, 6.1f, -6.8f}, {0.3f, 0.36f, 0.3f}, 12);
    shine(scene, {x, 6, -5.6f}, 2.4f, 9);
  }
}

// The treasury: a round steel door among boxes under lock.
void addVault(Scene& scene) {
  Model& m = scene.model;
  m.use(worn(metal({86, 92, 94}, 0.4f)));
  m.quad({-30, -5, kWall}, {30, -5, kWall}, {30, 14, kWall}, {-30, 14, kWall});
  for (int row = 0; row < 9; ++row)
    for (int i = 0; i < 9; ++i)
      for (const float side : {-1.f, 1.f}) {
        const Vector at{side * (5.6f + i * 1.45f), -2.6f + row * 1.3f, -7.9f};
        m.use(worn(metal((i + row) % 3 ? Colour{126, 112, 78} : Colour{142, 122, 80}, 0.5f)));
        m.box(at, {1.3f, 1.15f, 0.35f});
        m.use(kBrassMetal);
        m.ball(at + Vector{0.35f, 0, 0.24f}, {0.1f, 0.1f, 0.08f}, 8);
      }
  m.use(kSteel);
  m.lathe({0, 3.4f, -8}, {0, 0, 1},
          {{4.4f, 0},
           {4.4f, 0.5f},
           {3.9f, 0.8f},
           {3.7f, 0.8f},
           {3.6f, 0.4f},
           {2.8f, 0.4f},
           {2.6f, 0.7f},
           {0, 0.7f}},
          64);
  m.use(kBrassMetal);
  for (int i = 0; i < 16; ++i) {
    const float a = i * 0.3927f;
    m.ball({std::cos(a) * 4.1f, 3.4f + std::sin(a) * 4.1f, -7.2f}, {0.16f, 0.16f, 0.12f}, 10);
  }
  for (int i = 0; i < 6; ++i) {  // its wheel
    const float a = i * 1.0472f;
    const Vector rim{std::cos(a) * 1.7f, std::sin(a) * 1.7f, 0}, hub{0, 3.4f, -6.9f};
    m.tube(hub, hub + rim, 0.13f, 8);
    m.ball(hub + rim, {0.24f, 0.24f, 0.24f}, 12);
  }
  m.ball({0, 3.4f, -6.9f}, {0.5f, 0.5f, 0.3f}, 18);
  for (const float x : {-7.f, 7.f}) shine(scene, {x, 7, -5}, 2.4f, 10, {255, 208, 130});
}

// The arsenal: shells in their racks, crates, guns on the wall.
void addArsenal(Scene& scene) {
  Model& m = scene.model;
  m.use(pattern(Pattern::Bricks, {118, 84, 64}, {98, 70, 56}, {}, 0.55f));
  m.quad({-30, -5, kWall}, {30, -5, kWall}, {30, 14, kWall}, {-30, 14, kWall});
  const Model shell = thing("shell").model, gun = thing("gun").model;
  for (const float x : {-9.6f, 9.6f}) {
    for (int row = 0; row < 4; ++row) {
      const float y = -2.2f + row * 2.7f;
      m.use(kOlive);
      m.box({x, y, -7}, {7, 0.2f, 1.8f});
      for (int i = 0; i < 4; ++i)
        if (row % 2)
          m.join(shell, {x - 2.6f + i * 1.7f, y + 0.1f, -6.8f}, 0, 1.25f);
        else {
          m.use(kWood);
          m.box({x - 2.6f + i * 1.7f, y + 0.85f, -7}, {1.5f, 1.4f, 1.4f});
          m.use(kIron);
          m.box({x - 2.6f + i * 1.7f, y + 0.85f, -6.28f}, {0.2f, 1.42f, 0.06f});
        }
    }
    m.use(kOlive);
    for (const float side : {-3.5f, 3.5f}) m.box({x + side, 2, -7}, {0.25f, 14, 1.9f});
  }
  m.use(kWood);
  m.box({0, 4.4f, -7.9f}, {9.6f, 5.6f, 0.25f});
  for (int i = 0; i < 3; ++i) m.join(gun, {0, 2 + i * 1.7f, -7.5f}, 0, 1.7f);
  for (const float x : {-4.8f, 4.8f}) {
    m.use(kIron);
    m.lathe({x, 7.8f, -6}, {0, 1, 0}, {{1, 0}, {0.4f, 0.5f}, {0, 0.6f}}, 18);
    m.use(lamp({255, 220, 150}, 5));
    m.ball({x, 7.8f, -6}, {0.45f, 0.2f, 0.45f}, 10);
    shine(scene, {x, 7.2f, -5.6f}, 3, 10);
  }
}

// The field kitchen: tiles, and shelves of tins and bottles.
void addKitchen(Scene& scene) {
  Model& m = scene.model;
  m.use(pattern(Pattern::Tiles, {196, 194, 172}, {176, 178, 160}, {}, 1.1f));
  m.quad({-30, -5, kWall}, {30, -5, kWall}, {30, 14, kWall}, {-30, 14, kWall});
  m.use(lamp({255, 226, 170}, 0.9f));  // a window
  m.box({0, 5, -7.95f}, {6, 4.4f, 0.1f});
  m.use(kWood);
  for (const float x : {-3.f, 0.f, 3.f}) m.box({x, 5, -7.8f}, {0.28f, 4.6f, 0.3f});
  for (const float y : {2.8f, 5.f, 7.2f}) m.box({0, y, -7.8f}, {6.3f, 0.28f, 0.3f});
  const char* const stock[] = {"can", "whisky", "can", "pot", "can"};
  for (const float x : {-8.6f, 8.6f})
    for (int row = 0; row < 3; ++row) {
      const float y = -0.2f + row * 2.7f;
      m.use(kWood);
      m.box({x, y, -7.2f}, {7.4f, 0.2f, 1.6f});
      for (int i = 0; i < 5; ++i)
        m.join(thing(stock[(i + row * 2 + (x > 0)) % 5]).model,
               {x - 2.9f + i * 1.45f, y + 0.1f, -7}, 12.f * i, 1.15f);
    }
  shine(scene, {0, 6, -5}, 2.4f, 12, {255, 224, 170});
}

const std::map<std::string, BuildWall> kWalls = {
    {"study", addStudy}, {"front", addFront},     {"bunker", addBunker},   {"tent", addTentWall},
    {"vault", addVault}, {"arsenal", addArsenal}, {"kitchen", addKitchen},
};

// A table under a lamp with things on it, and what stands behind it: room day|night WALL THING...
// "top" shows the table alone, from above; "near" the first thing, as narrow cards need it.
Scene buildRoom(const Words& words) {
  Scene scene;
  Model& m = scene.model;
  const bool isNight = words.at(0) == "night";
  bool isTop = false, isNear = false;
  BuildWall wall = addStudy;
  Words things;
  for (size_t i = 1; i < words.size(); ++i) {
    const auto known = kWalls.find(words[i]);
    if (words[i] == "top")
      isTop = true;
    else if (words[i] == "near")
      isNear = true;
    else if (known != kWalls.end())
      wall = known->second;
    else
      things.push_back(words[i]);
  }
  Material table = pattern(Pattern::Planks, {118, 90, 64}, {100, 76, 54}, {}, 0.8f);
  table.shine = 0.35f;
  m.use(table);
  m.box({0, -0.15f, 0}, {isTop ? 30.f : 13.f, 0.3f, isTop ? 20.f : 7.f});
  if (!isTop) {
    m.use(pattern(Pattern::Planks, {82, 64, 48}, {66, 52, 40}, {}, 0.9f));
    m.quad({-30, -5, 16}, {30, -5, 16}, {30, -5, -9}, {-30, -5, -9});
    wall(scene);
  }
  // The map on the table, then the things around its middle.
  m.use(
      pattern(Pattern::Map, {214, 196, 146}, {152, 164, 106}, {122, 148, 150}, isTop ? 5.f : 1.8f));
  if (!isNear && wall != kWalls.at("kitchen"))
    m.box({0, 0.02f, isTop ? 0.f : 0.5f}, {isTop ? 24.f : 7.5f, 0.05f, isTop ? 14.f : 4.4f});
  const Vector around[] = {{-3.9f, 0, -1}, {3.7f, 0, -0.8f}, {-1.4f, 0, 1},  {1.6f, 0, 1.2f},
                           {0, 0, -1.4f},  {-4.8f, 0, 1.6f}, {4.9f, 0, 1.5f}},
               before[] = {
                   {0, 0, 0.9f}, {-1.1f, 0, -1.1f}, {1.1f, 0, -1}, {-2.6f, 0, 1}, {2.6f, 0, 1}};
  for (size_t i = 0; i < things.size() && i < (isNear ? std::size(before) : std::size(around));
       ++i) {
    const size_t colon = things[i].find(':');
    const std::string name = things[i].substr(0, colon);
    Thing object =
        thing(name, colour(colon == things[i].npos ? "brass" : things[i].substr(colon + 1)));
    const float size = (object.isFlat ? 1.1f : 1.35f) * (isNear && i == 0 ? 1.15f : 1),
                spread = isTop ? 2.3f : 1;
    const Vector foot = isNear ? before[i] : around[i],
                 p{foot.x * spread, 0.05f, foot.z * spread * (isTop ? 1.6f : 1)};
    m.join(object.model, p,
           isNear && i == 0 ? 0 : 30 * (random(int(i) + (isTop ? 2 : 1), 3) - 0.5f), size);
    if (name == "lamp") shine(scene, p + Vector{0, 1, 0.5f}, 4, 9, {255, 190, 108});
  }
  Setting& s = scene.setting;
  s.sun = isNight ? Vector{0.3f, 0.34f, 0.46f} : Vector{1.12f, 1.0f, 0.78f};
  s.sunFrom = {-0.7f, 0.8f, 0.6f};
  s.skyLight = isNight ? Vector{0.2f, 0.21f, 0.27f} : Vector{0.3f, 0.33f, 0.38f};
  s.groundLight = {0.16f, 0.14f, 0.11f};
  shine(scene, {0, 6, 2}, isNight ? 2.8f : 1.3f, 15);
  s.exposure = 0.86f;
  s.isPainted = true;
  scene.camera = isTop    ? Camera{{0, 0, 0}, 90, 62, 30, 24}
                 : isNear ? Camera{{0, 1.1f, 0}, 90, 17, 14, 8.5f}
                          : Camera{{0, 1.6f, 0}, 90, 17, 14, 13.5f};
  return scene;
}
const SceneKind room("room", buildRoom);

// The tank hall: a lit platform between crates and tools, on which a chosen tank is shown:
// hall EXPOSURE [TANK] [near], or "high" in place of the tank where a screen shows one over it.
Scene buildHall(const Words& words) {
  Scene scene;
  Model& m = scene.model;
  Setting& s = scene.setting;
  Material floor = pattern(Pattern::Paving, {122, 122, 112}, {110, 110, 102}, {98, 94, 84}, 1.9f);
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
  m.use(paint({52, 52, 48}, 0.2f));  // seams between its plates, and a ring to turn it by
  for (int i = 0; i < 12; ++i) {
    m.place({}, i * 30.f + 15);
    m.box({4.55f, 0.5f, 0}, {4.3f, 0.02f, 0.05f});
  }
  m.place({});
  m.lathe({0, 0.5f, 0}, {0, 1, 0}, {{2.45f, 0.01f}, {2.38f, 0.01f}}, 48);
  m.lathe({0, 0.5f, 0}, {0, 1, 0}, {{5.5f, 0.01f}, {5.44f, 0.01f}}, 64);
  m.use(steel);
  for (int i = 0; i < 36; ++i) {
    const float a = i * 0.17453f;
    m.ball({std::cos(a) * 6.3f, 0.5f, std::sin(a) * 6.3f}, {0.08f, 0.04f, 0.08f}, 6);
  }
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
    addTankVehicle(m, side < 0 ? "gun" : "ours", {side * 9.2f, 0, -8.2f}, side < 0 ? -50 : -128);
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
  const bool isNear = words.size() > 2;  // for narrow cards
  const bool isHigh = words.size() > 1 && words[1] == "high";
  if (words.size() > 1 && !isHigh)
    addTankVehicle(m, words[1], {isNear ? -1.1f : 0.f, 0.5f, 0}, -62);
  s.lamps.push_back({{0, 8, 3}, light({255, 214, 150}) * 3.4f, 13});
  s.sun = {0.5f, 0.52f, 0.56f};
  s.sunFrom = {-0.3f, 0.06f, 0.95f};  // the lamps' shadows fall on the wall, not on the platform
  s.skyLight = {0.2f, 0.22f, 0.25f};
  s.groundLight = {0.14f, 0.12f, 0.1f};
  s.haze = {0.26f, 0.24f, 0.2f};
  s.hazeFrom = 22;
  s.hazeTo = 80;
  s.isPainted = true;
  s.exposure = words.empty() ? 1.1f : std::stof(words[0]);
  scene.camera = isNear   ? Camera{{0, 0.9f, 0}, 90, 13, 22, 19}
                 : isHigh ? Camera{{0, 1.1f, 0}, 90, 13, 22, 22}
                          : Camera{{0, 2.7f, 0}, 90, 13, 22, 22};
  return scene;
}
const SceneKind hall("hall", buildHall);

}  // namespace
