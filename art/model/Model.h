#pragma once
#include <algorithm>
#include <array>
#include <string>
#include <vector>

#include "model/Vector.h"
#include "tool/Svg.h"

enum class Mark { None, Star, Cross };
enum class Pattern { Plain, Camouflage, Ground, Planks, Bricks, Tiles, Leaves, Water, Paving, Map };

struct Material {
  Vector colour;        // as light, not as screen value
  float shine = 0.15f;  // 0 chalk, 1 polished
  float metal = 0;      // how far the shine takes the material's colour
  float glow = 0;
  float wear = 0.5f;  // how far edges are rubbed bare
  Pattern pattern = Pattern::Plain;
  Vector second, third;    // further colours of the pattern
  float size = 1;          // of the pattern
  float mud = 0;           // up to which height mud clings
  Mark mark = Mark::None;  // painted on the sides: x and y of its middle, and its size in z
  Vector markAt, markColour, markEdge;
  bool isFitted = true;   // whether a fitted camera makes room for it
  bool isShadow = false;  // invisible ground that only shows the shadows on it
};

Vector light(Colour colour);
Material shadowGround();
Material paint(Colour colour, float shine = 0.15f);
Material metal(Colour colour, float shine = 0.6f);
Material lamp(Colour colour, float glow = 2);
Material pattern(Pattern pattern, Colour first, Colour second, Colour third, float size);

struct Triangle {
  Vector corner[3], normal[3];
  int material;
};

struct Outline {
  std::vector<Vector> points;  // x and y count
};

// A thing put together from simple solids. Shapes take the current material and place.
class Model {
 public:
  void use(const Material& material);

  // Where the following shapes stand: moved, then turned about the upright axis and scaled.
  void place(Vector where, float turnDegrees = 0, float scale = 1, float tiltDegrees = 0);

  // Sets another model into this one.
  void join(const Model& other, Vector where, float turnDegrees = 0, float scale = 1,
            float tiltDegrees = 0);

  void box(Vector middle, Vector size);
  // Narrower at the top: the size of the upper face as fractions of the lower, moved by shift along
  // x.
  void block(Vector foot, Vector size, float topX, float topZ, float shift = 0);
  // An outline in x and y, stretched along z around the middle; the sides may lean in at the rim.
  void prism(const std::vector<Vector>& outline, float z, float width, float bevel = 0);
  // An outline in x and y again, where z tells how far the body reaches to both sides.
  void plates(const std::vector<Vector>& outline);
  // A turned body: radius and distance along the axis.
  void lathe(Vector foot, Vector axis, const std::vector<std::pair<float, float>>& profile,
             int sides = 24);
  void tube(Vector from, Vector to, float radius, int sides = 16);
  void ball(Vector middle, Vector radius, int sides = 20);
  // Between two outlines in x and z of as many points, at two heights.
  void loft(const std::vector<Vector>& lower, const std::vector<Vector>& upper);
  // A smooth skin over such outlines, from the lowest up.
  void skin(const std::vector<std::vector<Vector>>& rings);
  void triangle(Vector a, Vector b, Vector c);
  void triangle(Vector a, Vector b, Vector c, Vector normal);  // lit as if it faced there
  void quad(Vector a, Vector b, Vector c, Vector d);
  // A field of heights over x and z, in steps; height(x, z).
  template <class Height>
  void field(float x0, float x1, float z0, float z1, int steps, const Height& height) {
    const float dx = (x1 - x0) / steps, dz = (z1 - z0) / steps;
    const auto point = [&](float x, float z) { return Vector{x, height(x, z), z}; };
    const auto normal = [&](float x, float z) {
      return unit(
          {height(x - dx, z) - height(x + dx, z), 2 * dx, height(x, z - dz) - height(x, z + dz)});
    };
    for (int i = 0; i < steps; ++i)
      for (int j = 0; j < steps; ++j) {
        const float xa = x0 + i * dx, xb = xa + dx, za = z0 + j * dz, zb = za + dz;
        add({point(xa, za), point(xa, zb), point(xb, zb)},
            {normal(xa, za), normal(xa, zb), normal(xb, zb)});
        add({point(xa, za), point(xb, zb), point(xb, za)},
            {normal(xa, za), normal(xb, zb), normal(xb, za)});
      }
  }

  // A soft body, given by how far a place is outside it (below 0 inside), within a box.
  template <class Distance>
  void sculpt(Vector low, Vector high, float step, const Distance& distance);

  std::vector<Triangle> triangles;
  std::vector<Material> materials;

 private:
  struct Three {
    Vector a, b, c;
  };
  void add(Three corners, Three normals);
  Vector turned(Vector v) const;

  Vector where_;
  float cosine_ = 1, sine_ = 0, scale_ = 1, tiltCosine_ = 1, tiltSine_ = 0;
};

// One point in each cell that the surface crosses, joined to the points beside it.
template <class Distance>
void Model::sculpt(Vector low, Vector high, float step, const Distance& distance) {
  const int nx = int((high.x - low.x) / step) + 2, ny = int((high.y - low.y) / step) + 2,
            nz = int((high.z - low.z) / step) + 2;
  const auto at = [&](int i, int j, int k) { return (size_t(k) * ny + j) * nx + i; };
  const auto corner = [&](int i, int j, int k) {
    return low + Vector{float(i), float(j), float(k)} * step;
  };
  std::vector<float> field(size_t(nx) * ny * nz);
  constexpr int side = 4;  // cells in blocks, most of which are far from the surface
  const float near = side * step * 2;
  for (int k = 0; k < nz; k += side)
    for (int j = 0; j < ny; j += side)
      for (int i = 0; i < nx; i += side) {
        constexpr float half = (side - 1) / 2.f;
        const float outside = distance(corner(i, j, k) + Vector{half, half, half} * step);
        for (int c = k; c < std::min(k + side, nz); ++c)
          for (int b = j; b < std::min(j + side, ny); ++b)
            for (int a = i; a < std::min(i + side, nx); ++a)
              field[at(a, b, c)] = std::fabs(outside) > near ? outside : distance(corner(a, b, c));
      }
  std::vector<Vector> points, normals;
  std::vector<int> pointIn(field.size());  // the number of a cell's point
  for (int k = 0; k + 1 < nz; ++k)
    for (int j = 0; j + 1 < ny; ++j)
      for (int i = 0; i + 1 < nx; ++i) {
        int inside = 0;  // of the cell's corners
        for (int a = 0; a < 8; ++a)
          inside += field[at(i + (a & 1), j + (a >> 1 & 1), k + (a >> 2))] < 0;
        if (inside % 8 == 0) continue;
        Vector sum;
        int crossings = 0;
        for (int a = 0; a < 8; ++a)
          for (int bit = 1; bit < 8; bit *= 2) {
            if (a & bit) continue;
            const int b = a | bit;
            const Vector from = corner(i + (a & 1), j + (a >> 1 & 1), k + (a >> 2)),
                         to = corner(i + (b & 1), j + (b >> 1 & 1), k + (b >> 2));
            const float f = field[at(i + (a & 1), j + (a >> 1 & 1), k + (a >> 2))],
                        g = field[at(i + (b & 1), j + (b >> 1 & 1), k + (b >> 2))];
            if ((f < 0) == (g < 0)) continue;
            sum += mix(from, to, f / (f - g));
            ++crossings;
          }
        const Vector p = sum * (1.f / crossings);
        const float e = step * 0.5f;
        pointIn[at(i, j, k)] = int(points.size());
        points.push_back(p);
        normals.push_back(unit({distance(p + Vector{e, 0, 0}) - distance(p - Vector{e, 0, 0}),
                                distance(p + Vector{0, e, 0}) - distance(p - Vector{0, e, 0}),
                                distance(p + Vector{0, 0, e}) - distance(p - Vector{0, 0, e})}));
      }
  const auto face = [&](size_t first, size_t second, size_t third, size_t fourth) {
    const int a = pointIn[first], b = pointIn[second], c = pointIn[third], d = pointIn[fourth];
    add({points[a], points[b], points[c]}, {normals[a], normals[b], normals[c]});
    add({points[a], points[c], points[d]}, {normals[a], normals[c], normals[d]});
  };
  for (int k = 1; k + 1 < nz; ++k)
    for (int j = 1; j + 1 < ny; ++j)
      for (int i = 1; i + 1 < nx; ++i) {
        const bool isIn = field[at(i, j, k)] < 0;
        if (isIn != (field[at(i + 1, j, k)] < 0))
          face(at(i, j, k), at(i, j - 1, k), at(i, j - 1, k - 1), at(i, j, k - 1));
        if (isIn != (field[at(i, j + 1, k)] < 0))
          face(at(i, j, k), at(i - 1, j, k), at(i - 1, j, k - 1), at(i, j, k - 1));
        if (isIn != (field[at(i, j, k + 1)] < 0))
          face(at(i, j, k), at(i - 1, j, k), at(i - 1, j - 1, k), at(i, j - 1, k));
      }
}
