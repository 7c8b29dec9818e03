#include "model/Props.h"

#include <algorithm>
#include <cmath>

namespace {

const Material kWood = pattern(Pattern::Planks, {116, 86, 54}, {92, 66, 42}, {0, 0, 0}, 0.3f);
const Material kIron = metal({108, 108, 106}, 0.4f);
const Material kDark = paint({22, 22, 22}, 0.2f);
const Material kCloth = paint({120, 116, 82}, 0.05f);
const Material kSand = paint({160, 138, 96}, 0.05f);

// Shapes around their own foot, then set into the picture.
template <class Build>
void standing(Model& m, Vector foot, float turn, const Build& build, float scale = 1) {
  Model own;
  build(own);
  m.join(own, foot, turn, scale);
}

}  // namespace

void addLeaves(Model& m, Vector middle, Vector radius, float size, int count, int seed) {
  for (int i = 0; i < count; ++i) {
    const auto any = [&](int salt) { return random(seed * 131 + i, salt) - 0.5f; };
    const Vector out = unit({any(1), any(2) + 0.08f, any(3)}),
                 along = unit(cross(out, {any(4), any(5), any(6)}) + out * (any(7) * 0.9f)),
                 across = unit(cross(along, out)) * (size * 0.3f), p = middle + out * radius;
    m.quad(p - along * (size * 0.6f), p + across, p + along * (size * 0.6f), p - across);
  }
}

void addTree(Model& m, Vector foot, float height, int seed) {
  standing(m, foot, seed * 40.f, [&](Model& t) {
    t.use(paint({84, 62, 44}, 0.05f));
    t.lathe({}, {0, 1, 0}, {{height * 0.045f, 0}, {height * 0.025f, height * 0.6f}}, 7);
    Material leaves =
        pattern(Pattern::Leaves, {62, 78, 34}, {92, 100, 42}, {128, 122, 58}, height * 0.12f);
    t.use(leaves);
    for (int i = 0; i < 9; ++i) {
      const float a = i * 2.4f, r = height * 0.17f * (i ? 1 : 0.2f),
                  s = height * (0.15f + 0.07f * random(seed, i));
      const Vector middle{std::cos(a) * r, height * (0.56f + 0.28f * random(seed + 5, i)),
                          std::sin(a) * r};
      t.ball(middle, Vector{s, s * 0.85f, s} * 0.93f, 12);
      if (height > 5)  // those on maps are too small to show them
        addLeaves(t, middle, {s, s * 0.87f, s}, height * 0.05f, 90, seed * 9 + i);
    }
  });
}

void addFir(Model& m, Vector foot, float height, int seed, bool isSnowy) {
  standing(m, foot, seed * 33.f, [&](Model& t) {
    t.use(paint({70, 50, 38}, 0.05f));
    t.lathe({}, {0, 1, 0}, {{height * 0.03f, 0}, {height * 0.02f, height * 0.3f}}, 6);
    t.use(isSnowy
              ? pattern(Pattern::Leaves, {96, 112, 110}, {190, 200, 206}, {226, 232, 238},
                        height * 0.1f)
              : pattern(Pattern::Leaves, {40, 60, 40}, {56, 78, 46}, {84, 98, 54}, height * 0.1f));
    for (int i = 0; i < 6; ++i) {
      const float y = height * (0.16f + 0.14f * i),
                  r = height * (0.23f - 0.034f * i) * (0.9f + 0.2f * random(seed, i));
      t.lathe({0, y, 0}, {0, 1, 0},
              {{0, height * 0.02f}, {r, 0}, {r * 0.45f, height * 0.1f}, {0, height * 0.23f}}, 9);
    }
  });
}

void addPalm(Model& m, Vector foot, float height, int seed) {
  standing(m, foot, seed * 70.f, [&](Model& t) {
    t.use(paint({132, 104, 70}, 0.05f));
    for (int i = 0; i < 6; ++i)
      t.tube({i * i * height * 0.004f, height * i / 6, 0},
             {(i + 1) * (i + 1) * height * 0.004f, height * (i + 1) / 6, 0}, height * 0.026f, 7);
    t.use(pattern(Pattern::Leaves, {74, 92, 42}, {104, 116, 52}, {132, 128, 64}, 1));
    const Vector top{height * 0.144f, height, 0};
    for (int i = 0; i < 9; ++i) {
      const float a = i * 0.7f + seed;
      Vector from = top;
      for (int k = 0; k < 4; ++k) {
        const Vector way{std::cos(a) * height * 0.11f, height * (0.05f - 0.05f * k),
                         std::sin(a) * height * 0.11f};
        const Vector side =
            Vector{-std::sin(a), 0, std::cos(a)} * (height * 0.045f * (k == 3 ? 0.4f : 1));
        t.quad(from - side, from + side, from + way + side * 0.8f, from + way - side * 0.8f);
        from += way;
      }
    }
  });
}

void addBush(Model& m, Vector foot, float size, int seed) {
  m.use(pattern(Pattern::Leaves, {70, 82, 40}, {98, 102, 48}, {128, 120, 62}, size * 0.3f));
  for (int i = 0; i < 4; ++i) {
    const Vector middle = foot + Vector{(random(seed, i) - 0.5f) * size, size * 0.25f,
                                        (random(seed, i + 9) - 0.5f) * size},
                 radius = Vector{0.4f, 0.33f, 0.4f} * size;
    m.ball(middle, radius * 0.85f, 8);
    addLeaves(m, middle, radius, size * 0.22f, 44, seed * 5 + i);
  }
}

void addRock(Model& m, Vector foot, float size, int seed, Colour colour) {
  standing(m, foot, seed * 51.f, [&](Model& t) {
    Material stone =
        pattern(Pattern::Ground, colour, shade(colour, -0.3), shade(colour, 0.15), size * 0.5f);
    stone.wear = 0.6f;
    t.use(stone);
    const auto edge = [&](float y, float r, int salt) {
      std::vector<Vector> points;
      for (int i = 0; i < 7; ++i) {
        const float a = i * 0.8976f, s = r * (0.75f + 0.5f * random(seed + salt, i));
        points.push_back({std::cos(a) * s, y, std::sin(a) * s * 0.8f});
      }
      return points;
    };
    t.loft(edge(-size * 0.1f, size * 0.55f, 0), edge(size * 0.3f, size * 0.5f, 1));
    t.loft(edge(size * 0.3f, size * 0.5f, 1), edge(size * 0.62f, size * 0.22f, 2));
  });
}

void addHangar(Model& m, Vector foot, Vector size, float turn, Colour colour) {
  standing(m, foot, turn, [&](Model& h) {
    const float x = size.x, r = size.z / 2, wall = size.y * 0.35f, rise = size.y - wall;
    Material sheet = paint(colour, 0.3f);
    sheet.wear = 1;
    h.use(sheet);
    h.box({0, wall / 2, 0}, {x, wall, size.z});
    constexpr int steps = 12;
    for (int i = 0; i < steps; ++i) {
      const auto rim = [&](int k, float at) {
        const float a = 3.14159f * k / steps;
        return Vector{at, wall + std::sin(a) * rise, std::cos(a) * r};
      };
      h.quad(rim(i, -x / 2), rim(i + 1, -x / 2), rim(i + 1, x / 2), rim(i, x / 2));
      h.triangle({x / 2, wall, 0}, rim(i, x / 2), rim(i + 1, x / 2));
      h.triangle({-x / 2, wall, 0}, rim(i + 1, -x / 2), rim(i, -x / 2));
    }
    // On the curved roof: a little above it, from step to step and along x.
    const auto patch = [&](float from, float to, float x0, float x1) {
      const auto on = [&](float k, float at) {
        const float a = 3.14159f * k / steps;
        return Vector{at, wall + std::sin(a) * rise * 1.02f, std::cos(a) * r * 1.02f};
      };
      h.quad(on(from, x0), on(to, x0), on(to, x1), on(from, x1));
    };
    h.use(paint(shade(colour, -0.3), 0.3f));  // ribs
    for (int k = 0; k <= 6; ++k)
      for (int i = 0; i < steps; ++i) {
        const float at = x * (k / 6.f - 0.5f);
        patch(float(i), float(i + 1), at - 0.16f, at + 0.16f);
      }
    h.use(lamp({255, 206, 124}, 0.7f));  // skylights
    for (int k = 0; k < 6; ++k)
      for (const float i : {3.2f, 8.f})
        patch(i, i + 0.8f, x * (k / 6.f - 0.5f) + x * 0.045f, x * (k / 6.f - 0.5f) + x * 0.122f);
    // The gate with light behind it.
    h.use(lamp({255, 176, 84}, 1.3f));
    h.box({x / 2 + 0.05f, size.y * 0.27f, 0}, {0.1f, size.y * 0.54f, size.z * 0.5f});
    h.use(paint(shade(colour, -0.15), 0.3f));
    for (const float side : {-1.f, 1.f})
      h.box({x / 2 + 0.25f, size.y * 0.28f, side * size.z * 0.32f},
            {0.2f, size.y * 0.56f, size.z * 0.17f});
    h.use(kIron);
    h.box({x / 2 + 0.3f, size.y * 0.57f, 0}, {0.3f, 0.4f, size.z * 0.9f});
  });
}

void addChimney(Model& m, Vector foot, float height, float radius) {
  m.use(pattern(Pattern::Bricks, {142, 84, 62}, {120, 70, 54}, {86, 70, 60}, 0.7f));
  m.lathe(foot, {0, 1, 0},
          {{radius * 1.5f, 0},
           {radius * 1.4f, height * 0.08f},
           {radius * 1.15f, height * 0.1f},
           {radius * 0.8f, height * 0.94f},
           {radius, height * 0.95f},
           {radius, height},
           {radius * 0.6f, height}},
          16);
  m.use(kDark);
  m.lathe(foot, {0, 1, 0}, {{radius * 0.62f, height + 0.01f}, {0, height + 0.01f}}, 12);
}

void addTank(Model& m, Vector foot, Vector size) {
  m.use(metal({138, 140, 132}, 0.4f));
  m.lathe(
      foot, {0, 1, 0},
      {{size.x / 2, 0}, {size.x / 2, size.y * 0.9f}, {size.x * 0.3f, size.y}, {0, size.y * 1.02f}},
      22);
  m.use(kIron);
  for (int i = 1; i < 4; ++i)
    m.lathe(foot + Vector{0, size.y * 0.27f * i, 0}, {0, 1, 0},
            {{size.x * 0.505f, 0}, {size.x * 0.515f, 0.1f}, {size.x * 0.505f, 0.2f}}, 22);
}

void addSandbags(Model& m, Vector from, Vector to, int rows) {
  const float l = length(to - from);
  const int count = std::max(1, int(l / 0.75f));
  const float turn = std::atan2(-(to.z - from.z), to.x - from.x) / 0.0174533f;
  m.use(kSand);
  for (int row = 0; row < rows; ++row)
    for (int i = 0; i < count - row % 2; ++i) {
      const Vector p = from + (to - from) * ((i + 0.5f + (row % 2) * 0.5f) / count);
      m.place(p + Vector{0, 0.16f + row * 0.28f, 0}, turn + (random(i, row) - 0.5f) * 14);
      m.ball({}, {0.42f, 0.18f, 0.25f}, 8);
    }
  m.place({});
}

void addCrates(Model& m, Vector foot, int seed) {
  for (int i = 0; i < 4; ++i) {
    m.use(pattern(Pattern::Planks, {122, 104, 62}, {98, 86, 52}, {}, 0.26f));
    m.place(foot + Vector{(i % 2) * 1.25f, i / 3 * 0.9f, (i / 2 % 2) * 1.1f}, random(seed, i) * 24);
    m.box({0, 0.45f, 0}, {1.15f, 0.9f, 0.9f});
    m.use(kIron);
    for (const float x : {-0.4f, 0.4f}) m.box({x, 0.45f, 0}, {0.08f, 0.93f, 0.93f});
  }
  m.place({});
}

void addDrums(Model& m, Vector foot, int count, int seed) {
  for (int i = 0; i < count; ++i) {
    m.use(paint(i % 3 ? Colour{86, 92, 60} : Colour{136, 62, 40}, 0.3f));
    const Vector p = foot + Vector{(i % 3) * 0.75f + random(seed, i) * 0.1f, 0, (i / 3) * 0.75f};
    m.lathe(p, {0, 1, 0},
            {{0.34f, 0},
             {0.34f, 0.3f},
             {0.36f, 0.32f},
             {0.34f, 0.34f},
             {0.34f, 0.6f},
             {0.36f, 0.62f},
             {0.34f, 0.64f},
             {0.34f, 0.95f},
             {0.3f, 0.93f},
             {0, 0.93f}},
            14);
  }
}

void addTent(Model& m, Vector foot, float size, float turn) {
  standing(m, foot, turn, [&](Model& t) {
    const float w = size * 0.42f, h = size * 0.45f, wall = h * 0.3f;
    t.use(kCloth);
    t.prism({{-w, 0, 0}, {w, 0, 0}, {w, wall, 0}, {0, h, 0}, {-w, wall, 0}}, 0, size);
    t.use(kDark);
    t.triangle({-w * 0.35f, 0, size / 2 + 0.02f}, {w * 0.35f, 0, size / 2 + 0.02f},
               {0, h * 0.75f, size / 2 + 0.02f});
  });
}

void addWatchtower(Model& m, Vector foot, float height, float turn) {
  standing(m, foot, turn, [&](Model& t) {
    const float r = height * 0.14f;
    t.use(kWood);
    for (const float x : {-1.f, 1.f})
      for (const float z : {-1.f, 1.f})
        t.tube({x * r * 1.3f, 0, z * r * 1.3f}, {x * r, height * 0.75f, z * r}, 0.14f, 6);
    for (int i = 0; i < 3; ++i)
      for (const float s : {-1.f, 1.f}) {
        t.tube({-r * 1.2f, height * 0.22f * i, s * r * 1.2f},
               {r * 1.2f, height * 0.22f * (i + 1), s * r * 1.2f}, 0.08f, 5);
        t.tube({s * r * 1.2f, height * 0.22f * i, -r * 1.2f},
               {s * r * 1.2f, height * 0.22f * (i + 1), r * 1.2f}, 0.08f, 5);
      }
    t.box({0, height * 0.69f, 0}, {r * 2.9f, 0.2f, r * 2.9f});
    for (const float s : {-1.f, 1.f}) {
      t.box({0, height * 0.745f, s * r * 1.35f}, {r * 2.7f, height * 0.1f, 0.12f});
      t.box({s * r * 1.35f, height * 0.745f, 0}, {0.12f, height * 0.1f, r * 2.7f});
    }
    t.use(pattern(Pattern::Tiles, {88, 74, 56}, {74, 60, 46}, {}, 0.5f));
    t.block({0, height * 0.9f, 0}, {r * 3.2f, height * 0.12f, r * 3.2f}, 0.1f, 0.1f);
    t.use(lamp({255, 220, 150}, 2.5f));
    t.ball({r * 1.3f, height * 0.86f, r * 1.3f}, {0.3f, 0.3f, 0.3f}, 8);
  });
}

void addLampPost(Model& m, Vector foot, float height) {
  m.use(kIron);
  m.lathe(foot, {0, 1, 0}, {{0.22f, 0}, {0.12f, 0.5f}, {0.08f, height}}, 8);
  m.tube(foot + Vector{0, height, 0}, foot + Vector{0.9f, height + 0.2f, 0}, 0.07f, 6);
  m.use(lamp({255, 208, 128}, 5));
  m.ball(foot + Vector{0.95f, height - 0.02f, 0}, {0.32f, 0.2f, 0.32f}, 10);
}

void addFlag(Model& m, Vector foot, float height, Colour cloth) {
  m.use(kIron);
  m.tube(foot, foot + Vector{0, height, 0}, 0.09f, 8);
  Material flag = paint(cloth, 0.05f);
  flag.wear = 0;  // or it would look like sheet iron
  m.use(flag);
  const float l = height * 0.36f, h = height * 0.2f;
  constexpr int folds = 32;
  for (int i = 0; i < folds; ++i) {
    const auto at = [&](int k, float y) {
      const float t = float(k) / folds, wave = std::sin(t * 8.5f - y * 1.3f);
      return foot + Vector{l * t * 0.94f, height - h * (1 - y) - (0.16f * t - 0.05f * wave * t) * h,
                           wave * std::sqrt(t) * l * 0.09f};
    };
    // Lit as if it faced the viewer a little: its own shadow would draw stripes on it.
    const Vector along = at(i + 1, 0) - at(i, 0),
                 facing = unit({-along.z, 0.4f * along.x, along.x});
    m.triangle(at(i, 0), at(i + 1, 0), at(i + 1, 1), facing);
    m.triangle(at(i, 0), at(i + 1, 1), at(i, 1), facing);
  }
}

void addTruck(Model& m, Vector foot, float turn, Colour colour) {
  standing(m, foot, turn, [&](Model& t) {
    Material coat = paint(colour, 0.2f);
    coat.mud = 1;
    coat.wear = 1;
    t.use(coat);
    t.box({0, 0.85f, 0}, {6, 0.25f, 1.9f});
    t.box({2.4f, 1.35f, 0}, {1.5f, 0.8f, 1.3f});  // bonnet
    t.block({1.1f, 0.95f, 0}, {1.5f, 1.35f, 2}, 0.82f, 0.9f);
    t.box({-1.4f, 1.3f, 0}, {3.5f, 0.62f, 2.2f});
    for (int i = 0; i < 5; ++i)  // posts of the sides
      for (const float s : {-1.f, 1.f})
        t.box({0.2f - 0.8f * i, 1.32f, s * 1.12f}, {0.1f, 0.7f, 0.07f});
    for (const float s : {-1.f, 1.f}) t.box({2.4f, 1.1f, s * 0.9f}, {1.3f, 0.12f, 0.5f});
    t.use(kCloth);  // over hoops, between which it sags
    const auto canvas = [](int along, int round) {
      const float a = round * 0.3142f, sag = along % 2 ? 0.07f : 0;
      const float z = std::cos(a), y = std::sin(a);
      return Vector{0.35f - along * 0.4375f, 1.62f + (1.15f - sag) * std::pow(y, 0.6f),
                    (1.12f - sag * 0.6f) * (z < 0 ? -1 : 1) * std::pow(std::fabs(z), 0.6f)};
    };
    for (int i = 0; i < 8; ++i)
      for (int k = 0; k < 10; ++k)
        t.quad(canvas(i, k), canvas(i, k + 1), canvas(i + 1, k + 1), canvas(i + 1, k));
    for (int k = 1; k + 1 < 10; ++k) {
      t.triangle(canvas(0, 0), canvas(0, k), canvas(0, k + 1));
      t.use(kDark);  // open behind
      t.triangle(canvas(8, 0) + Vector{0.1f, 0, 0}, canvas(8, k) + Vector{0.1f, -0.08f, 0},
                 canvas(8, k + 1) + Vector{0.1f, -0.08f, 0});
      t.use(kCloth);
    }
    t.use(paint({70, 90, 100}, 0.9f));
    t.box({1.72f, 1.95f, 0}, {0.3f, 0.45f, 1.5f});
    t.use(lamp({255, 230, 160}, 3));
    for (const float s : {-1.f, 1.f}) t.ball({3.2f, 1.35f, s * 0.62f}, {0.1f, 0.16f, 0.16f}, 8);
    for (const float x : {2.3f, -1.1f, -2.3f})
      for (const float s : {-1.f, 1.f}) {
        t.use(kDark);
        t.lathe({x, 0.5f, s * 0.8f}, {0, 0, s}, {{0.5f, 0}, {0.5f, 0.26f}, {0.3f, 0.3f}}, 16);
        t.use(coat);
        t.lathe({x, 0.5f, s * 0.8f}, {0, 0, s}, {{0.3f, 0.28f}, {0.12f, 0.2f}, {0, 0.3f}}, 12);
      }
  });
}

void addFence(Model& m, Vector from, Vector to) {
  const int posts = std::max(2, int(length(to - from) / 2));
  for (int i = 0; i <= posts; ++i) {
    const Vector p = from + (to - from) * (float(i) / posts);
    m.use(kWood);
    m.tube(p, p + Vector{0, 1.3f, 0}, 0.07f, 5);
  }
  m.use(kIron);
  for (const float y : {0.45f, 0.8f, 1.15f})
    m.tube(from + Vector{0, y, 0}, to + Vector{0, y, 0}, 0.025f, 4);
}

void addHedgehog(Model& m, Vector foot, float size, float turn) {
  standing(m, foot, turn, [&](Model& t) {
    t.use(metal({112, 84, 66}, 0.3f));
    const float r = size * 0.5f;
    for (const Vector& d :
         {Vector{1, 0.85f, 0.2f}, Vector{-0.7f, 0.85f, 0.75f}, Vector{-0.35f, 0.85f, -0.9f}})
      t.tube(Vector{0, r * 0.72f, 0} - unit(d) * r, Vector{0, r * 0.72f, 0} + unit(d) * r,
             size * 0.05f, 4);
  });
}

void addCrane(Model& m, Vector foot, float height, float turn) {
  standing(m, foot, turn, [&](Model& t) {
    Material yellow = paint({188, 142, 52}, 0.3f);
    yellow.wear = 1;
    t.use(yellow);
    const auto lattice = [&](Vector a, Vector b, float w, int cells) {
      const Vector along = (b - a) * (1.f / cells),
                   up = std::fabs(along.y) > std::fabs(along.x) ? Vector{w, 0, 0} : Vector{0, w, 0},
                   side{0, 0, w};
      for (int i = 0; i < cells; ++i) {
        const Vector p = a + along * float(i);
        for (const Vector& c : {up + side, up - side, side - up, (up + side) * -1}) {
          t.tube(p + c * 0.5f, p + along + c * 0.5f, w * 0.07f, 4);
        }
        t.tube(p + (up + side) * 0.5f, p + along + (side - up) * 0.5f, w * 0.05f, 4);
        t.tube(p + (up - side) * 0.5f, p + along + (up + side) * -0.5f, w * 0.05f, 4);
        t.tube(p + (up + side) * 0.5f, p + along + (up - side) * 0.5f, w * 0.05f, 4);
      }
    };
    lattice({}, {0, height, 0}, height * 0.07f, 10);
    lattice({-height * 0.25f, height, 0}, {height * 0.75f, height, 0}, height * 0.06f, 11);
    t.box({height * 0.03f, height * 0.97f, height * 0.06f},
          {height * 0.07f, height * 0.08f, height * 0.06f});
    t.use(kIron);
    t.box({-height * 0.22f, height * 0.95f, 0}, {height * 0.08f, height * 0.1f, height * 0.08f});
    t.tube({height * 0.6f, height, 0}, {height * 0.6f, height * 0.5f, 0}, 0.05f, 4);
    t.ball({height * 0.6f, height * 0.5f, 0}, {0.35f, 0.45f, 0.35f}, 8);
  });
}

void addSign(Model& m, Vector foot, float turn) {
  standing(m, foot, turn, [&](Model& t) {
    t.use(kWood);
    t.tube({}, {0, 2.4f, 0}, 0.08f, 6);
    t.prism(
        {{-0.2f, 1.6f, 0}, {1.2f, 1.6f, 0}, {1.5f, 1.85f, 0}, {1.2f, 2.1f, 0}, {-0.2f, 2.1f, 0}},
        0.08f, 0.08f);
  });
}

void addPlane(Model& m, Vector where, float turn, Colour colour) {
  standing(m, where, turn, [&](Model& t) {
    Material coat = paint(colour, 0.3f);
    coat.isFitted = false;
    t.use(coat);
    t.lathe({-5, 0, 0}, {1, 0, 0},
            {{0.1f, 0}, {0.5f, 2.5f}, {0.75f, 6}, {0.7f, 8.5f}, {0.45f, 9.6f}, {0, 9.8f}}, 14);
    t.prism({{0.2f, -0.1f, 0}, {2.6f, -0.1f, 0}, {2.4f, 0.12f, 0}, {0.4f, 0.12f, 0}}, 0, 11);
    t.prism({{-4.7f, 0, 0}, {-3.6f, 0, 0}, {-3.7f, 0.12f, 0}, {-4.6f, 0.12f, 0}}, 0, 3.6f);
    t.prism({{-5, 0.1f, 0}, {-3.6f, 0.2f, 0}, {-4.3f, 1.7f, 0}, {-5, 1.7f, 0}}, 0, 0.14f);
    t.use(paint({120, 150, 160}, 0.9f));
    t.ball({1.6f, 0.6f, 0}, {1, 0.5f, 0.42f}, 12);
  });
}

void addBridge(Model& m, Vector from, Vector to, float width) {
  const float l = length(to - from),
              turn = std::atan2(-(to.z - from.z), to.x - from.x) / 0.0174533f;
  standing(m, (from + to) * 0.5f, turn, [&](Model& t) {
    t.use(pattern(Pattern::Bricks, {146, 134, 112}, {126, 114, 96}, {92, 84, 74}, 1));
    t.box({0, -0.4f, 0}, {l, 0.9f, width});
    for (const float s : {-1.f, 1.f}) t.box({0, 0.45f, s * width / 2}, {l, 0.9f, 0.5f});
    for (int i = 1; i < int(l / 8); ++i)
      t.block({-l / 2 + i * 8.f, -9, 0}, {2.4f, 8.8f, width}, 0.7f, 1);
  });
}

void addWagon(Model& m, Vector foot, float turn, Colour colour) {
  standing(m, foot, turn, [&](Model& t) {
    Material coat = pattern(Pattern::Planks, colour, shade(colour, -0.2), {}, 0.35f);
    t.use(coat);
    t.box({0, 2.4f, 0}, {8, 2.5f, 2.8f});
    t.use(kDark);
    t.box({0, 1, 0}, {8.4f, 0.3f, 2});
    t.prism({{-4.2f, 3.6f, 0}, {4.2f, 3.6f, 0}, {4, 4, 0}, {-4, 4, 0}}, 0, 3.1f, 0.3f);
    t.use(kIron);
    for (const float x : {-3.1f, -1.9f, 1.9f, 3.1f})
      for (const float s : {-1.f, 1.f})
        t.lathe({x, 0.5f, s * 0.8f}, {0, 0, s},
                {{0.5f, 0}, {0.5f, 0.12f}, {0.4f, 0.14f}, {0, 0.16f}}, 14);
    t.box({0, 0.05f, 0.8f}, {12, 0.1f, 0.1f});
    t.box({0, 0.05f, -0.8f}, {12, 0.1f, 0.1f});
  });
}

void addShip(Model& m, Vector foot, float size, float turn) {
  standing(m, foot, turn, [&](Model& t) {
    const float l = size / 2, w = size * 0.07f, h = size * 0.07f;
    t.use(metal({112, 120, 124}, 0.35f));
    const auto deck = [&](float y, float s) {
      return std::vector<Vector>{{l * s, y, 0},        {l * 0.6f, y, w * s}, {-l * 0.9f, y, w * s},
                                 {-l, y, w * 0.5f},    {-l, y, -w * 0.5f},   {-l * 0.9f, y, -w * s},
                                 {l * 0.6f, y, -w * s}};
    };
    t.loft(deck(-0.5f, 0.88f), deck(h, 1));
    t.block({-l * 0.1f, h, 0}, {l * 0.5f, h * 0.8f, w * 1.3f}, 0.9f, 0.9f);
    t.block({l * 0.08f, h * 1.8f, 0}, {l * 0.16f, h * 1.2f, w}, 0.8f, 0.8f);
    for (const float x : {-0.12f, -0.3f})
      t.lathe({l * x, h * 1.7f, 0}, {-0.1f, 1, 0},
              {{w * 0.36f, 0}, {w * 0.32f, h * 1.3f}, {0, h * 1.3f}}, 12);
    t.tube({l * 0.08f, h * 2.8f, 0}, {l * 0.08f, h * 5, 0}, size * 0.004f, 5);
    for (const float x : {0.36f, 0.54f, -0.62f}) {
      t.block({l * x, h, 0}, {l * 0.13f, h * 0.6f, w}, 0.8f, 0.7f);
      const float way = x > 0 ? 1 : -1;
      for (const float z : {-0.25f, 0.25f})
        t.tube({l * x, h * 1.35f, w * z}, {l * (x + way * 0.17f), h * 1.6f, w * z}, size * 0.004f,
               6);
    }
  });
}

void addDeadTree(Model& m, Vector foot, float height, int seed) {
  m.use(paint({62, 50, 42}, 0.05f));
  m.lathe(foot, {0.06f, 1, 0.04f},
          {{height * 0.05f, 0}, {height * 0.022f, height * 0.8f}, {0, height}}, 7);
  for (int i = 0; i < 5; ++i) {
    const float a = seed + i * 2.2f, y = height * (0.4f + 0.1f * i);
    m.lathe(foot + Vector{height * 0.03f, y, 0}, {std::cos(a), 0.9f, std::sin(a)},
            {{height * 0.015f, 0}, {0, height * 0.28f}}, 5);
  }
}
