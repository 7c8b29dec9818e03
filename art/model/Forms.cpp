#include "model/Forms.h"

#include <cmath>

std::vector<Vector> star(float radius, int points, float inner) {
  std::vector<Vector> result;
  for (int i = 0; i < points * 2; ++i) {
    const float a = 1.5708f + 3.14159f * i / points, r = i % 2 ? radius * inner : radius;
    result.push_back({std::cos(a) * r, std::sin(a) * r, 0});
  }
  return result;
}

void ridgedStar(Model& m, Vector middle, float radius, float depth, int points, float inner) {
  const auto rim = star(radius, points, inner);
  for (size_t i = 0; i < rim.size(); ++i) {
    const Vector a = rim[i], b = rim[(i + 1) % rim.size()];
    m.triangle(middle + Vector{0, 0, depth}, middle + a, middle + b);
    m.triangle(middle - Vector{0, 0, depth * 0.4f}, middle + b, middle + a);
  }
}

void coin(Model& m, Vector middle, Vector axis, float radius, float thick) {
  m.lathe(middle, axis,
          {{0, 0},
           {radius, 0},
           {radius, thick},
           {radius * 0.86f, thick},
           {radius * 0.82f, thick * 0.75f},
           {0, thick * 0.75f}},
          36);
}

void laurel(Model& m, Vector middle, float radius) {
  for (const float side : {-1.f, 1.f})
    for (int i = 0; i < 9; ++i) {
      const float a = -1.45f + i * 0.31f, x = side * std::cos(a) * radius, y = std::sin(a) * radius;
      const Vector out{side * std::cos(a + 0.75f), std::sin(a + 0.75f), 0.1f},
          in{side * std::cos(a + 2), std::sin(a + 2), 0.1f};
      for (const Vector& way : {out, in})
        m.ball(middle + Vector{x, y, 0} + way * (radius * 0.14f),
               {radius * 0.1f + std::fabs(way.x) * radius * 0.08f,
                radius * 0.08f + std::fabs(way.y) * radius * 0.09f, radius * 0.05f},
               10);
    }
}

void gearWheel(Model& m, Vector middle, float radius, float thick) {
  std::vector<Vector> rim;
  for (int i = 0; i < 10; ++i)
    for (const auto& [da, r] :
         {std::pair{-0.2f, 0.8f}, {-0.13f, 1.f}, {0.13f, 1.f}, {0.2f, 0.8f}}) {
      const float a = i * 0.62832f + da;
      rim.push_back({middle.x + std::cos(a) * radius * r, middle.y + std::sin(a) * radius * r, 0});
    }
  m.prism(rim, middle.z, thick, thick * 0.12f);
  m.lathe(middle, {0, 0, 1},
          {{radius * 0.6f, thick * 0.5f},
           {radius * 0.58f, thick * 0.62f},
           {radius * 0.3f, thick * 0.62f},
           {radius * 0.3f, thick * 0.4f}},
          28);
}
