#include "model/Ruins.h"

#include <algorithm>
#include <cmath>

#include "model/Houses.h"

namespace {

constexpr float kThick = 0.45f;

const Material kBricks =
    pattern(Pattern::Bricks, {114, 98, 86}, {92, 80, 72}, {108, 104, 98}, 0.45f);
const Material kStone =
    pattern(Pattern::Ground, {158, 152, 140}, {134, 128, 118}, {146, 138, 126}, 2);
const Material kCharred = paint({52, 42, 36}, 0.05f);

// A window or door, or what a shell tore.
struct Hole : Opening {
  bool isTorn = false;

  // Its lower and upper edge there.
  std::pair<float, float> at(float along) const {
    if (!isTorn) return {low, high};
    const float off = (2 * along - from - to) / (to - from),
                half = (high - low) / 2 * std::clamp(1.8f - 1.8f * std::fabs(off), 0.f, 1.f);
    const auto rough = [&](float side) {
      return half * (0.3f + 1.4f * noise({along * 1.9f, low * 7, side}));
    };
    return {(low + high) / 2 - rough(0), (low + high) / 2 + rough(5)};
  }
};
using Holes = std::vector<Hole>;

// A face of four corners, as thick as it is moved.
void solid(Model& m, Vector a, Vector b, Vector c, Vector d, Vector thick) {
  const Vector e = a + thick, f = b + thick, g = c + thick, h = d + thick;
  m.quad(a, b, c, d);
  m.quad(e, f, g, h);
  m.quad(a, b, f, e);
  m.quad(b, c, g, f);
  m.quad(c, d, h, g);
  m.quad(d, a, e, h);
}

// A layer of a wall along x, up to where it broke off.
template <class Top>
void addLayer(Model& m, float l, const Top& top, const Holes& holes, float z, float thick) {
  std::vector<float> cuts{-l / 2, l / 2};
  for (float x = -l / 2 + 0.3f; x < l / 2 - 0.2f; x += 0.25f + 0.3f * random(int(x * 31), int(l)))
    cuts.push_back(x);
  for (const Hole& hole : holes)
    for (const float edge : {hole.from, hole.to})
      if (std::fabs(edge) < l / 2) cuts.push_back(edge);
  std::sort(cuts.begin(), cuts.end());
  for (size_t i = 0; i + 1 < cuts.size(); ++i) {
    const float a = cuts[i], b = cuts[i + 1], middle = (a + b) / 2, topA = top(a), topB = top(b);
    if (b - a < 0.01f) continue;
    std::vector<std::pair<std::pair<float, float>, std::pair<float, float>>> open;
    for (const Hole& hole : holes)
      if (hole.from < middle && middle < hole.to) open.push_back({hole.at(a), hole.at(b)});
    std::sort(open.begin(), open.end());
    open.push_back({{topA, topA}, {topB, topB}});
    float lowA = 0, lowB = 0;
    for (const auto& [atA, atB] : open) {
      const float highA = std::min(atA.first, topA), highB = std::min(atB.first, topB);
      if (highA > lowA || highB > lowB)
        solid(m, {a, lowA, z}, {b, lowB, z}, {b, std::max(lowB, highB), z},
              {a, std::max(lowA, highA), z}, {0, 0, thick});
      lowA = std::max(lowA, atA.second), lowB = std::max(lowB, atB.second);
    }
  }
}

class Ruin {
 public:
  Ruin(Vector size, Colour wall, int seed) : x(size.x), y(size.y), z(size.z), seed_(seed) {
    const Colour plaster = mix(wall, {142, 142, 136}, 0.6),
                 rooms[] = {{92, 88, 74}, {104, 86, 74}, {88, 84, 80}}, room = rooms[seed % 3];
    outside_ = pattern(Pattern::Ground, plaster, shade(plaster, -0.16), shade(plaster, 0.06), 3);
    outside_.wear = 0.7f;
    inside_ = pattern(Pattern::Ground, room, shade(room, -0.14), shade(room, 0.05), 3);
    for (int side = 0; side < 4; ++side) addWall(side);
    for (int storey = 1; storey * kStorey < y; ++storey)
      for (const float side : {-1.f, 1.f}) addFloor(storey, side);
    addInnerWall();
    addRubble();
  }

  Model m;

 private:
  // How high the walls still stand there: corners stay longest.
  float left(float px, float pz) const {
    const float corner = std::hypot(x / 2 - std::fabs(px), z / 2 - std::fabs(pz));
    const auto rough = [&](float size) {
      return noise({px / size, float(seed_) * 3.7f, pz / size});
    };
    const float high =
        y * (0.1f + 1.1f * smooth(0.33f, 1, rough(4.6f) + 0.3f * std::exp(-corner * 0.6f)));
    return std::max(0.9f, std::min(high + 1.6f * rough(1.3f) - 0.8f, y) - 0.8f * rough(0.5f));
  }

  // Bricks with plaster on both sides, which broke away along edges and around holes.
  void addWall(int side) {
    const float l = side % 2 ? z : x, out = side % 2 ? x / 2 : z / 2,
                c = side % 2 ? 0.f : 1.f - side, s = side % 2 ? 2.f - side : 0.f;
    const auto chance = [&](size_t i, int salt) { return random(seed_ + int(i), side + 4 * salt); };
    const auto top = [&](float along) { return left(along * c + out * s, out * c - along * s); };
    const auto plasterTop = [&](float along) {
      const float chipped = noise({along * 0.9f, float(seed_), 3.f * side}) - 0.4f;
      return top(along) - 0.1f - 2 * std::max(0.f, chipped);
    };
    const std::vector<Opening> framed = openingsOf(l, y, side % 2 == 0);
    Holes holes;
    for (const Opening& opening : framed) holes.push_back({opening});
    for (size_t i = 0; i < 2; ++i)
      if (chance(i, 0) < 0.5f) {
        const float middle = l * 0.7f * (chance(i, 1) - 0.5f), r = 0.6f + 0.7f * chance(i, 2),
                    up = y * (0.2f + 0.6f * chance(i, 3));
        holes.push_back({{middle - r, middle + r, up - r, up + r}, true});
      }
    Holes chipped = holes;
    for (size_t i = 0; i < holes.size(); ++i) {
      const Hole& hole = holes[i];
      const float r = 0.35f + 0.5f * chance(i, 4);
      if (hole.isTorn)
        chipped.push_back({{hole.from - r, hole.to + 0.2f, hole.low - r, hole.high + 0.3f}, true});
      else if (chance(i, 5) < 0.2f)  // at a corner
        chipped.push_back({{hole.to - r, hole.to + r, hole.high - r, hole.high + 0.6f * r}, true});
    }

    m.place({out * s, 0, out * c}, side * 90.f);
    m.use(kBricks);
    addLayer(m, l, top, holes, -kThick, kThick);
    m.use(outside_);
    addLayer(m, l, plasterTop, chipped, 0, 0.06f);
    m.use(inside_);
    addLayer(m, l, plasterTop, chipped, -kThick - 0.05f, 0.05f);
    m.use(kStone);  // sills and lintels
    for (const Opening& hole : framed) {
      const float middle = (hole.from + hole.to) / 2,
                  stands = std::min(top(hole.from), top(hole.to));
      if (hole.low > 0 && stands > hole.low)
        m.box({middle, hole.low - 0.08f, 0.08f}, {1.5f, 0.16f, 0.3f});
      if (stands > hole.high + 0.3f)
        m.box({middle, hole.high + 0.12f, 0.04f}, {1.5f, 0.24f, 0.14f});
    }
    m.use(kCharred);  // frames that still hang there
    for (size_t i = 0; i < framed.size(); ++i) {
      const float middle = (framed[i].from + framed[i].to) / 2, high = framed[i].high;
      if (chance(i, 6) > 0.4f || top(middle) < high) continue;
      m.box({middle, high - 0.55f, -0.25f}, {0.08f, 1.1f, 0.08f});
      m.box({middle, high - 0.5f, -0.25f}, {1.1f, 0.08f, 0.08f});
    }
    m.place({});
  }

  // It hangs from one wall, as far as that stands; its joists reach further.
  void addFloor(int storey, float side) {
    const float up = storey * kStorey, wall = side * (z / 2 - 0.2f);
    const auto reach = [&](float px) {
      return z * std::clamp(1.3f * noise({px * 0.5f, up + seed_, side}) - 0.2f, 0.05f, 0.5f) +
             0.4f * noise({px * 3, up, side});
    };
    const auto isHeld = [&](float px) { return left(px, side * z / 2) > up; };
    m.use(inside_);
    constexpr float step = 0.45f;
    for (float px = 0.4f - x / 2; px + step < x / 2; px += step)
      if (isHeld(px) && isHeld(px + step))
        solid(m, {px, up, wall}, {px + step, up, wall},
              {px + step, up, wall - side * reach(px + step)}, {px, up, wall - side * reach(px)},
              {0, -0.16f, 0});
    m.use(kCharred);
    for (float px = 0.4f - x / 2; px < x / 2 - 0.4f; px += 2 * step) {
      const float l = reach(px) + 0.8f * random(int(px * 9), storey);
      if (isHeld(px)) m.box({px, up - 0.25f, wall - side * l / 2}, {0.16f, 0.22f, l});
    }
  }

  // Between the rooms, with the chimney.
  void addInnerWall() {
    const float at = x * 0.3f * (random(seed_, 31) - 0.5f);
    const auto top = [&](float along) {
      const float high = y * (0.17f + 0.9f * noise({along * 0.4f, 5, float(seed_)})) +
                         0.5f * noise({along * 3, 5, float(seed_)});
      return std::min(y * 0.92f, high);
    };
    Holes doors;
    for (float up = 0; up < y; up += kStorey) doors.push_back({-0.5f, 0.5f, up, up + 2.2f});
    m.place({at, 0, 0}, 90);
    m.use(inside_);
    addLayer(m, z - 0.6f, top, doors, 0, 0.2f);
    m.place({});
    m.use(kBricks);
    m.box({at + 0.5f, y * 0.52f, z * 0.22f}, {0.8f, y * 1.04f, 1.1f});
  }

  // Dust, stones and beams, highest against the walls.
  void addRubble() {
    const auto heap = [&](float px, float pz) {
      const float out = std::max(std::fabs(px) - x / 2, std::fabs(pz) - z / 2);
      return 1.9f * clouds({px * 0.45f, float(seed_), pz * 0.45f}, 3) * smooth(2.6f, -0.4f, out) -
             0.1f;
    };
    const float wide = std::max(x, z) / 2 + 2.6f;
    m.use(pattern(Pattern::Ground, {140, 124, 108}, {112, 98, 86}, {158, 150, 138}, 1.2f));
    m.field(-wide, wide, -wide, wide, 22, heap);
    const Material pieces[] = {kBricks, outside_, kStone};
    for (int kind = 0; kind < 3; ++kind) {
      m.use(pieces[kind]);
      for (int i = 0; i < 34; ++i) {
        const float a = 6.28f * random(seed_ + i, 40 + kind),
                    out = 0.48f + 0.45f * random(seed_ + i, 43 + kind), px = std::cos(a) * out * x,
                    pz = std::sin(a) * out * z,
                    size = 0.25f + 0.6f * random(i, 46 + kind) * random(i, 49);
        m.place({px, std::max(0.35f, heap(px, pz)) + 0.05f, pz}, i * 67.f, 1,
                50 * random(i, 52) - 25);
        m.box({}, {size * 1.5f, size * 0.6f, size});
      }
    }
    m.place({});
    m.use(kCharred);
    for (int i = 0; i < 5; ++i) {
      const float px = x * (random(seed_ + i, 55) - 0.5f), pz = z * (random(seed_ + i, 56) - 0.5f),
                  high = y * (0.2f + 0.35f * random(seed_ + i, 57));
      m.tube({px, 0.3f, pz}, {px * 0.3f + 1, high, -pz * 0.6f}, 0.13f, 4);
    }
  }

  float x, y, z;
  int seed_;
  Material outside_, inside_;
};

}  // namespace

void addRuin(Model& m, Vector foot, Vector size, float turn, Colour wall, int seed) {
  m.join(Ruin(size, wall, seed).m, foot, turn);
}
