/*
 * Adds the shapes that the emblems and equipment have in common to a Model, in whatever material
 * is in use there. Stars, leaves and wheels are outlined in the plane of x and y and given depth
 * along z; coin can face along another axis. Sizes are fractions of the radius, so a shape keeps
 * its proportions when scaled.
 */
#include "model/Forms.h"

#include <cmath>

std::vector<Vector> star(float radius, int points, float inner) {
  std::vector<Vector> result;
  for (int i = 0; i < points * 2; ++i) {
    // Starts at a quarter turn, so the first tip points up, and goes anticlockwise. For 5 points
    // the step is 36 degrees: tip at 90, notch at 126.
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
    // The back is flatter, and its corners run the other way round so that it faces backwards.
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

namespace {
// A pointed leaf that grows from a foot in a direction of x and y.
void leaf(Model& m, Vector foot, float direction, float length, float depth) {
  // across is along turned a quarter to the left.
  const Vector along{std::cos(direction), std::sin(direction), 0}, across{-along.y, along.x, 0};
  std::vector<Vector> rim;
  for (const auto& [t, half] : {std::pair{0.f, 0.02f},
                                {0.25f, 0.15f},
                                {0.5f, 0.19f},
                                {0.75f, 0.13f},
                                {1.f, 0.f},
                                {0.75f, -0.13f},
                                {0.5f, -0.19f},
                                {0.25f, -0.15f},
                                {0.f, -0.02f}})
    rim.push_back(foot + along * (length * t) - across * (length * half));
  const Vector ridge{0, 0, depth};
  for (size_t i = 0; i + 1 < rim.size(); ++i) {  // both halves rise to the rib in the middle
    // Drops corner k onto the leaf's midline and lifts it by depth.
    const auto rib = [&](size_t k) { return foot + along * dot(rim[k] - foot, along) + ridge; };
    m.quad(rim[i], rim[i + 1], rib(i + 1), rib(i));
  }
}
}  // namespace

void laurel(Model& m, Vector middle, float radius) {
  for (const float side : {-1.f, 1.f}) {
    const auto at = [&](float a) {
      return middle + Vector{side * std::cos(a) * radius, std::sin(a) * radius, 0};
    };
    for (int i = 0; i < 8; ++i) {
      // Eight steps from -1.5 to 1.22 radians, from near the bottom upwards, so the wreath stays
      // open at the top.
      const float a = -1.5f + i * 0.34f;
      m.tube(at(a), at(a + 0.34f), radius * 0.035f, 8);
      for (const float lean : {-0.55f, 0.5f}) {
        // The direction of the arc half a step on, leaning to one side; the left branch mirrors it
        // as pi minus the angle.
        const float way = a + 1.5708f + 0.17f + lean;
        leaf(m, at(a + 0.1f), side > 0 ? way : 3.14159f - way, radius * (0.5f - 0.012f * i),
             radius * 0.1f);
      }
    }
    const float tip = -1.5f + 8 * 0.34f + 1.5708f;
    leaf(m, at(-1.5f + 8 * 0.34f), side > 0 ? tip : 3.14159f - tip, radius * 0.4f, radius * 0.1f);
  }
}

void gearWheel(Model& m, Vector middle, float radius, float thick) {
  std::vector<Vector> rim;
  // Ten teeth of four corners each: up from 0.8 to the full radius and down again.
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
