#include "model/TankLoad.h"

#include <algorithm>
#include <cmath>

#include "model/Props.h"
#include "model/TankGear.h"

namespace {

const Material kCanvas = paint({108, 100, 70}, 0.05f), kBlanket = paint({84, 88, 62}, 0.05f),
               kSack = paint({98, 86, 62}, 0.04f), kStrap = paint({62, 48, 34}, 0.1f),
               kTimber = paint({96, 76, 54}, 0.08f), kRust = metal({112, 78, 56}, 0.3f),
               kUniform = paint({98, 92, 64}, 0.05f), kHelmet = paint({58, 60, 48}, 0.25f),
               kSkin = paint({206, 152, 112}, 0.15f), kShell = metal({190, 146, 72}, 0.6f);

void addTwig(Model& m, Vector where, int seed) {
  addLeaves(m, where + Vector{0, 0.4f, 0}, {1.8f, 1.2f, 1.8f}, 2, 18, seed);
}

void addRoll(Model& m, const Material& cloth, Vector from, Vector to, float radius) {
  m.use(cloth);
  m.tube(from, to, radius, 14);
  m.use(kStrap);
  for (const float t : {0.2f, 0.8f}) {
    const Vector strap = mix(from, to, t), half = unit(to - from) * 0.3f;
    m.tube(strap - half, strap + half, radius * 1.06f, 14);
  }
}

void addTrailer(Model& m, const Material& coat, float hitch, float size) {
  const Vector middle{hitch - size * 1.1f, size * 0.62f, 0};
  m.use(coat);
  m.tube({hitch + 2, size * 0.4f, 0}, middle, 0.7f, 8);
  m.block(middle - Vector{0, size * 0.3f, 0}, {size * 1.2f, size * 0.36f, size * 1.1f}, 1.06f, 1);
  m.block(middle + Vector{0, size * 0.06f, 0}, {size * 1.27f, size * 0.36f, size * 1.1f}, 0.7f,
          0.7f);
  for (const float side : {-1.f, 1.f}) {
    const Vector hub{middle.x, size * 0.34f, side * size * 0.6f};
    m.use(kHelmet);
    m.tube(hub, hub + Vector{0, 0, side * size * 0.16f}, size * 0.34f, 20);
    m.use(coat);
    m.tube(hub, hub + Vector{0, 0, side * size * 0.18f}, size * 0.18f, 14);
  }
}

}  // namespace

Vector TurretBody::side(float x, float up) const {
  size_t i = 1;
  while (i + 1 < kind.levels.size() && kind.levels[i].height < up) ++i;
  const Level &low = kind.levels[i - 1], &high = kind.levels[i];
  const float t = (up - low.height) / std::max(0.01f, high.height - low.height),
              share = low.size + (high.size - low.size) * t,
              shift = low.shift + (high.shift - low.shift) * t;
  size_t k = 1;
  while (k + 1 < kind.plan.size() && kind.plan[k].x > x) ++k;
  const Corner &front = kind.plan[k - 1], &back = kind.plan[k];
  const float z = front.z + (back.z - front.z) * (front.x - x) / (front.x - back.x);
  return foot + Vector{(x * share + shift) * halfLength, up * height, z * share * halfWidth};
}

void addWall(Model& m, Vector a, Vector b, Vector aboveB, Vector aboveA, float thick) {
  const Vector in = unit(cross(b - a, aboveA - a)) * -thick;
  m.quad(a, b, aboveB, aboveA);
  m.quad(b + in, a + in, aboveA + in, aboveB + in);
  m.quad(aboveA, aboveB, aboveB + in, aboveA + in);
  m.quad(a, aboveA, aboveA + in, a + in);
  m.quad(b, b + in, aboveB + in, aboveB);
}

void addCrewman(Model& m, Vector belt, float turnDegrees) {
  m.place(belt, turnDegrees);
  m.use(kUniform);
  m.lathe({}, {0, 1, 0}, {{1.7f, 0}, {2.1f, 2.6f}, {1.7f, 3.9f}, {0.7f, 4.5f}}, 12);
  for (const float side : {-1.f, 1.f})
    m.tube({0, 3.4f, side * 1.9f}, {2.6f, 1.9f, side * 1.5f}, 0.65f, 8);
  m.use(kSkin);
  m.ball({0.2f, 5.6f, 0}, {1.25f, 1.45f, 1.15f}, 12);
  m.use(kHelmet);
  m.ball({-0.15f, 6.3f, 0}, {1.6f, 1.2f, 1.5f}, 14);
  m.place({});
}

void addHullLoad(Model& m, const TankPlan& tank, const TankHull& hull, const Material& coat) {
  const float l = tank.length, w = hull.tracks.width, roof = roofAt(hull, l * 0.1f).y;
  float guard = 0;
  for (const Vector& p : hull.guard) guard = std::max(guard, p.y);
  if (tank.has("sandbags")) {
    m.use(kSack);
    for (int row = 0; row < 5; ++row)
      for (int i = -3; i <= 3; ++i) {  // laid like bricks, each upon the lower ones
        const float z = (i + (row % 2) * 0.5f - 0.25f) * w * 0.108f;
        const Spot spot = onBow(hull, roof * (0.63f + 0.085f * row), z);
        m.place(spot.where, 0, 1, spot.lean + 14);
        const float half = w * 0.058f + 0.2f * random(i, row);
        m.lathe({0.1f, 0, -half}, {0, 0, 1},
                {{0, 0},
                 {0.6f, 0.05f},
                 {1.15f, 0.5f},
                 {1.38f, half},
                 {1.15f, 2 * half - 0.5f},
                 {0.6f, 2 * half - 0.05f},
                 {0, 2 * half}},
                12);
      }
    m.place({});
  }
  if (tank.has("plates")) {  // welded on where it was too thin
    const Spot spot = onBow(hull, roof * 0.76f, 0);
    m.use(coat);
    m.place(spot.where, 0, 1, spot.lean);
    m.box({0.9f, 0, 0}, {1.4f, roof * 0.36f, w * 0.56f});
    m.place({});
    for (const float side : {-1.f, 1.f})
      for (const float x : {0.2f, -0.02f, -0.24f})
        m.box({l * x, (guard + roof) / 2, side * roofAt(hull, l * x).z}, {l * 0.19f, 4.4f, 2.2f});
  }
  if (tank.has("canvas")) {  // folded round the hull: it lets the tank swim
    constexpr int kPoints = 88;
    const auto ring = [&](float out, float y, int fold) {
      std::vector<Vector> points;
      for (int i = 0; i < kPoints; ++i) {  // a rounded box whose cloth hangs in creases
        const float a = i * 6.2832f / kPoints, c = std::cos(a), s = std::sin(a),
                    round = 1 / std::pow(std::pow(std::fabs(c), 7.f) + std::pow(std::fabs(s), 7.f),
                                         1 / 7.f),
                    loose = out + 0.45f * (random(i, fold) - 0.5f);
        points.push_back({c * round * (l * 0.47f + loose), y + 0.3f * (random(i, fold + 9) - 0.5f),
                          s * round * (w * 0.47f + loose)});
      }
      return points;
    };
    m.use(kCanvas);
    m.skin({ring(0.4f, guard - 0.8f, 0), ring(1.5f, guard, 1), ring(1.7f, guard + 1.4f, 2),
            ring(0.8f, guard + 2.2f, 3), ring(1.5f, guard + 3, 4), ring(1.3f, guard + 4.2f, 5),
            ring(0.2f, guard + 4.8f, 6), ring(-0.8f, guard + 4.2f, 7)});
  }
  for (const float side : {-1.f, 1.f}) {
    if (tank.has("logs")) {
      m.use(kTimber);
      for (const float up : {0.f, 2.3f})
        m.tube({l * 0.3f, guard + up, side * (w / 2 + 0.8f)},
               {-l * 0.3f, guard + up, side * (w / 2 + 0.8f)}, 1.25f, 10);
      m.use(kStrap);
      for (const float x : {0.2f, -0.2f})
        m.box({l * x, guard + 1.1f, side * (w / 2 + 0.9f)}, {0.6f, 5.4f, 3});
    }
    if (tank.has("mufflers")) {
      const Vector pot{-l * 0.3f, guard + 2.6f, side * w * 0.41f};
      m.use(kRust);
      m.tube(pot - Vector{l * 0.09f, 0, 0}, pot + Vector{l * 0.09f, 0, 0}, 2.2f, 16);
      m.tube(pot - Vector{l * 0.13f, 0, 0}, pot, 0.8f, 10);
    }
    if (tank.has("cans"))
      for (int i = 0; i < 3; ++i) {
        m.use(i == 1 ? kBlanket : coat);
        m.box({l * -0.12f - i * 3.4f, guard + 2.3f, side * w * 0.45f}, {2.7f, 4.4f, 1.8f});
      }
  }
  if (tank.has("leaves")) {
    m.use(pattern(Pattern::Leaves, {58, 78, 34}, {96, 110, 44}, {126, 126, 60}, 1.6f));
    for (int i = 0; i < 22; ++i) {
      const float x = l * (0.36f - 0.74f * random(i, 3));
      const Vector edge = roofAt(hull, x);
      addTwig(m, {x, edge.y - 0.6f, edge.z * (i % 2 ? 0.94f : -0.94f)}, i);
    }
  }
  if (tank.has("trailer")) addTrailer(m, coat, -l / 2, w * 0.42f);
}

void addTurretLoad(Model& m, const TankPlan& tank, const TurretBody& turret, const Material& coat) {
  const float a = turret.halfLength, b = turret.halfWidth, h = turret.height;
  const auto mirrored = [](Vector p, float side) { return Vector{p.x, p.y, p.z * side}; };
  for (const float side : {-1.f, 1.f}) {
    if (tank.has("links")) {
      m.use(kTrack);
      for (int i = 0; i < 4; ++i) {
        const Vector high = turret.side(0.2f - 0.25f * i, 0.72f),
                     low = turret.side(0.2f - 0.25f * i, 0.3f);
        for (const float t : {0.f, 0.5f, 1.f})
          m.box(mirrored(mix(high, low, t) + Vector{0, 0, 0.5f}, side), {a * 0.2f, h * 0.18f, 1});
      }
    }
    if (tank.has("ears")) {  // for the mirrors of a range finder
      Material cover = coat;
      cover.mud = 0;  // no place for the army's sign
      m.use(cover);
      m.lathe(mirrored(turret.side(0.1f, 0.6f) - Vector{0, 0, 1}, side), {0, 0, side},
              {{3.2f, 0}, {3, 4.4f}, {2, 5.6f}, {0, 5.6f}}, 14);
    }
    if (tank.has("springs")) {  // that carry a gun too heavy for its mounting
      m.use(coat);
      const Vector root = turret.foot + Vector{a * 0.5f, h * 0.98f, side * b * 0.2f};
      m.tube(root, root + Vector{a * 0.95f, h * 0.06f, 0}, 1.3f, 12);
    }
    if (tank.has("apron")) {  // thin sheets a little off the turret
      m.use(coat);
      const auto post = [&](float x, float z, float up) {
        return turret.foot + Vector{x * a, h * up, z * b * side};
      };
      const float xs[] = {0.7f, -0.1f, -0.95f, -1.4f}, zs[] = {1.2f, 1.36f, 1.3f, 0.6f};
      for (int i = 0; i < 3; ++i)
        addWall(m, post(xs[i], zs[i], 0.1f), post(xs[i + 1], zs[i + 1], 0.1f),
                post(xs[i + 1], zs[i + 1], 0.84f), post(xs[i], zs[i], 0.84f), 0.4f * side);
    }
  }
  const Vector back = turret.foot + Vector{-a * (turret.kind.hasBin ? 1.3f : 1.05f), 0, 0};
  if (tank.has("packs")) {
    addRoll(m, kCanvas, back + Vector{-0.6f, h * 0.34f, -b * 0.7f},
            back + Vector{-0.6f, h * 0.34f, b * 0.7f}, h * 0.17f);
    addRoll(m, kBlanket, back + Vector{0, h * 0.66f, -b * 0.5f},
            back + Vector{0, h * 0.66f, b * 0.62f}, h * 0.14f);
  }
  if (tank.has("wireless")) {  // an armoured box for it
    m.use(coat);
    m.block(back + Vector{-a * 0.14f, h * 0.12f, 0}, {a * 0.5f, h * 0.7f, b * 1.2f}, 0.95f, 0.95f);
  }
  if (tank.has("leaves")) {
    m.use(pattern(Pattern::Leaves, {58, 78, 34}, {96, 110, 44}, {126, 126, 60}, 1.6f));
    for (int i = 0; i < 12; ++i)
      addTwig(m, mirrored(turret.side(0.4f - 1.2f * random(i, 8), 0.85f), i % 2 ? 1.f : -1.f),
              i + 40);
  }
}
