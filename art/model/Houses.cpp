#include "model/Houses.h"

#include <algorithm>
#include <cmath>

#include "model/Ruins.h"

namespace {

constexpr float kDeep = 0.32f;  // how far the panes stand back

const Material kGlass = metal({54, 66, 80}, 0.7f);
const Material kLight = lamp({255, 190, 96}, 1.7f);
const Material kChimney =
    pattern(Pattern::Bricks, {132, 74, 54}, {110, 60, 46}, {70, 58, 50}, 0.5f);

class House {
 public:
  House(Vector size, const HouseStyle& style, int seed)
      : x(size.x), y(size.y), z(size.z), style_(style), seed_(seed) {
    for (int side = 0; side < 4; ++side) addWall(side);
    m.use(paint(shade(style.wall, -0.35), 0.05f));
    m.box({0, 0.25f, 0}, {x + 0.4f, 0.6f, z + 0.4f});
    m.box({0, y, 0}, {x + 0.5f, 0.3f, z + 0.5f});
    style.isFlat ? addFlatRoof() : addRoof();
  }

  Model m;

 private:
  void addWall(int side) {
    const float l = side % 2 ? z : x, out = (side % 2 ? x : z) / 2, turn = side * 90.f;
    const auto openings = openingsOf(l, y, side % 2 == 0);
    m.place({side % 2 ? out * (2 - side) : 0, 0, side % 2 ? 0 : out * (1 - side)}, turn);
    Material wall = pattern(Pattern::Ground, style_.wall, shade(style_.wall, -0.07),
                            shade(style_.wall, 0.05), 4);
    wall.wear = 0.5f;
    m.use(wall);
    const auto face = [&](float from, float to, float low, float high) {
      if (to > from && high > low)
        m.quad({from, low, 0}, {to, low, 0}, {to, high, 0}, {from, high, 0});
    };
    float along = -l / 2, up = 0;
    for (size_t i = 0; i < openings.size(); ++i) {
      const Opening& o = openings[i];
      if (o.from > along) face(along, o.from, 0, y), up = 0;
      face(o.from, o.to, up, o.low);
      const bool isTop = i + 1 == openings.size() || openings[i + 1].from > o.from;
      if (isTop) face(o.from, o.to, o.high, y);
      along = isTop ? o.to : o.from, up = o.high;
      for (const float edge : {o.from, o.to})
        m.quad({edge, o.low, 0}, {edge, o.high, 0}, {edge, o.high, -kDeep}, {edge, o.low, -kDeep});
      for (const float edge : {o.low, o.high})
        m.quad({o.from, edge, 0}, {o.to, edge, 0}, {o.to, edge, -kDeep}, {o.from, edge, -kDeep});
    }
    face(along, l / 2, 0, y);
    for (size_t i = 0; i < openings.size(); ++i)
      addWindow(openings[i], style_.isLit && random(seed_ * 13 + side, int(i)) < 0.6f);
    m.place({});
  }

  void addWindow(const Opening& o, bool isLit) {
    const float middle = (o.from + o.to) / 2, wide = o.to - o.from, high = o.high - o.low;
    if (o.low == 0) {
      m.use(pattern(Pattern::Planks, style_.frame, shade(style_.frame, -0.1), {}, 0.3f));
      m.box({middle, high / 2, -kDeep}, {wide, high, 0.1f});
      return;
    }
    m.use(isLit ? kLight : kGlass);
    m.quad({o.from, o.low, -kDeep}, {o.to, o.low, -kDeep}, {o.to, o.high, -kDeep},
           {o.from, o.high, -kDeep});
    m.use(paint(style_.frame));
    m.box({middle, o.low + high / 2, -kDeep}, {0.08f, high, 0.12f});
    m.box({middle, o.low + high * 0.62f, -kDeep}, {wide, 0.08f, 0.12f});
    m.use(paint(shade(style_.wall, 0.16), 0.05f));
    m.box({middle, o.low - 0.08f, 0.08f}, {wide + 0.3f, 0.16f, 0.3f});
    m.box({middle, o.high + 0.1f, 0.03f}, {wide + 0.3f, 0.2f, 0.12f});
  }

  void addFlatRoof() {
    m.use(paint(shade(style_.roof, -0.2), 0.05f));
    m.box({0, y + 0.3f, 0}, {x - 0.3f, 0.5f, z - 0.3f});
    m.use(paint(shade(style_.wall, -0.2), 0.05f));
    m.box({x * 0.2f, y + 1.2f, z * 0.1f}, {x * 0.2f, 2, z * 0.25f});
  }

  void addRoof() {
    const float rise = z * 0.42f, over = 0.6f;
    m.use(pattern(Pattern::Tiles, style_.roof, shade(style_.roof, -0.25), {}, 0.8f));
    const auto corner = [&](float side, float front) {
      return Vector{side * (x / 2 + over), front == 0 ? y + rise : y, front * (z / 2 + over)};
    };
    for (const float front : {-1.f, 1.f})
      m.quad(corner(-1, front), corner(1, front), corner(1, 0), corner(-1, 0));
    m.use(paint(style_.wall, 0.05f));
    for (const float side : {-x / 2, x / 2})
      m.triangle({side, y, z / 2}, {side, y, -z / 2}, {side, y + rise * 0.95f, 0});
    m.use(kChimney);
    m.box({x * 0.25f, y + rise * 0.9f, z * 0.12f}, {0.9f, rise * 1.1f, 0.9f});
  }

  float x, y, z;
  const HouseStyle& style_;
  int seed_;
};

}  // namespace

std::vector<Opening> openingsOf(float length, float height, bool hasDoor) {
  std::vector<Opening> result;
  const int columns = std::max(1, int(length / 2.3f));
  for (int i = 0; i < columns; ++i)
    for (float floor = 0; floor + 2.4f < height; floor += kStorey) {
      const float middle = length * ((i + 0.5f) / columns - 0.5f);
      const bool isDoor = hasDoor && floor == 0 && i == 1;
      result.push_back({middle - 0.55f, middle + 0.55f, isDoor ? 0 : floor + 1, floor + 2.6f});
    }
  return result;
}

void addHouse(Model& m, Vector foot, Vector size, float turn, const HouseStyle& style, int seed) {
  if (style.isRuined) return addRuin(m, foot, size, turn, style.wall, seed);
  m.join(House(size, style, seed).m, foot, turn);
}
