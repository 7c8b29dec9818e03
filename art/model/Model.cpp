#include "model/Model.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float kTurn = 6.2831853f;

int hash(int x, int y, int z) {
  unsigned h = unsigned(x) * 374761393u + unsigned(y) * 668265263u + unsigned(z) * 2147483647u;
  h = (h ^ (h >> 13)) * 1274126177u;
  return int((h ^ (h >> 16)) & 0xffff);
}

std::vector<Vector> counterClockwise(std::vector<Vector> points) {
  float area = 0;
  for (size_t i = 0; i < points.size(); ++i) {
    const Vector a = points[i], b = points[(i + 1) % points.size()];
    area += a.x * b.y - b.x * a.y;
  }
  if (area < 0) std::reverse(points.begin(), points.end());
  return points;
}

// The triangles that an outline is made of, counter-clockwise like it.
std::vector<std::array<size_t, 3>> ears(const std::vector<Vector>& points) {
  std::vector<std::array<size_t, 3>> result;
  std::vector<size_t> left(points.size());
  for (size_t i = 0; i < left.size(); ++i) left[i] = i;
  const auto turn = [&](size_t a, size_t b, size_t c) {
    const Vector p = points[a], q = points[b], r = points[c];
    return (q.x - p.x) * (r.y - p.y) - (q.y - p.y) * (r.x - p.x);
  };
  while (left.size() >= 3) {
    const auto corners = [&](size_t ear) {
      return std::array{left[(ear + left.size() - 1) % left.size()], left[ear],
                        left[(ear + 1) % left.size()]};
    };
    size_t ear = 0;
    for (; ear < left.size(); ++ear) {
      const auto [a, b, c] = corners(ear);
      if (turn(a, b, c) < 0) continue;
      const bool holds = std::any_of(left.begin(), left.end(), [&, a = a, b = b, c = c](size_t p) {
        return p != a && p != b && p != c && turn(a, b, p) >= 0 && turn(b, c, p) >= 0 &&
               turn(c, a, p) >= 0;
      });
      if (!holds) break;
    }
    if (ear == left.size()) ear = 0;  // degenerate: cut anywhere
    result.push_back(corners(ear));
    left.erase(left.begin() + long(ear));
  }
  return result;
}
}  // namespace

float random(int a, int b) {
  return hash(a, b, 77) / 65535.f;
}

float noise(Vector p) {
  const auto below = [](float value) { return int(value) - (value < float(int(value))); };
  const int x = below(p.x), y = below(p.y), z = below(p.z);
  const auto ease = [](float t) { return t * t * (3 - 2 * t); };
  const float u = ease(p.x - x), v = ease(p.y - y), w = ease(p.z - z);
  const auto row = [&](int j, int k) {
    const float a = float(hash(x, y + j, z + k)), b = float(hash(x + 1, y + j, z + k));
    return a + (b - a) * u;
  };
  const float near = row(0, 0) + (row(1, 0) - row(0, 0)) * v;
  const float far = row(0, 1) + (row(1, 1) - row(0, 1)) * v;
  return (near + (far - near) * w) / 65535.f;
}

float clouds(Vector p, int octaves) {
  float sum = 0, weight = 0.5f, total = 0;
  for (int i = 0; i < octaves; ++i, weight *= 0.5f, p = p * 2.03f + Vector{7.1f, 3.7f, 1.3f}) {
    sum += noise(p) * weight;
    total += weight;
  }
  return sum / total;
}

Vector light(Colour colour) {
  const auto part = [](int value) { return std::pow(value / 255.f, 2.2f); };
  return {part(colour.red), part(colour.green), part(colour.blue)};
}

Material shadowGround() {
  Material m;
  m.isShadow = true;
  m.isFitted = false;
  m.wear = 0;
  return m;
}

Material paint(Colour colour, float shine) {
  Material m;
  m.colour = light(colour);
  m.shine = shine;
  return m;
}

Material metal(Colour colour, float shine) {
  Material m = paint(colour, shine);
  m.metal = 1;
  return m;
}

Material lamp(Colour colour, float glow) {
  Material m = paint(colour);
  m.glow = glow;
  m.wear = 0;
  return m;
}

Material pattern(Pattern pattern, Colour first, Colour second, Colour third, float size) {
  Material m = paint(first, 0.08f);
  m.pattern = pattern;
  m.second = light(second);
  m.third = light(third);
  m.size = size;
  m.wear = 0.2f;
  return m;
}

void Model::use(const Material& material) {
  materials.push_back(material);
}

void Model::place(Vector where, float turnDegrees, float scale, float tiltDegrees) {
  where_ = where;
  scale_ = scale;
  cosine_ = std::cos(turnDegrees / 360 * kTurn);
  sine_ = std::sin(turnDegrees / 360 * kTurn);
  tiltCosine_ = std::cos(tiltDegrees / 360 * kTurn);
  tiltSine_ = std::sin(tiltDegrees / 360 * kTurn);
}

Vector Model::turned(Vector v) const {
  v = {v.x * tiltCosine_ - v.y * tiltSine_, v.x * tiltSine_ + v.y * tiltCosine_, v.z};
  return {v.x * cosine_ + v.z * sine_, v.y, -v.x * sine_ + v.z * cosine_};
}

void Model::add(Three corners, Three normals) {
  const auto put = [this](Vector v) { return turned(v) * scale_ + where_; };
  triangles.push_back({{put(corners.a), put(corners.b), put(corners.c)},
                       {turned(normals.a), turned(normals.b), turned(normals.c)},
                       int(materials.size()) - 1});
}

void Model::join(const Model& other, Vector where, float turnDegrees, float scale,
                 float tiltDegrees) {
  const int first = int(materials.size());
  for (Material material : other.materials) {
    material.size *= scale;
    material.mud = material.mud > 0 ? material.mud * scale + where.y : 0;
    materials.push_back(material);
  }
  place(where, turnDegrees, scale, tiltDegrees);
  for (const Triangle& t : other.triangles) {
    if (other.materials[size_t(t.material)].isShadow) continue;
    add({t.corner[0], t.corner[1], t.corner[2]}, {t.normal[0], t.normal[1], t.normal[2]});
    triangles.back().material = first + t.material;
  }
  place({});
}

void Model::triangle(Vector a, Vector b, Vector c) {
  triangle(a, b, c, unit(cross(b - a, c - a)));
}

void Model::triangle(Vector a, Vector b, Vector c, Vector normal) {
  add({a, b, c}, {normal, normal, normal});
}

void Model::quad(Vector a, Vector b, Vector c, Vector d) {
  triangle(a, b, c);
  triangle(a, c, d);
}

void Model::box(Vector middle, Vector size) {
  block({middle.x, middle.y - size.y / 2, middle.z}, size, 1, 1);
}

void Model::block(Vector foot, Vector size, float topX, float topZ, float shift) {
  const float x = size.x / 2, z = size.z / 2, tx = x * topX, tz = z * topZ;
  const Vector a = foot + Vector{-x, 0, -z}, b = foot + Vector{x, 0, -z},
               c = foot + Vector{x, 0, z}, d = foot + Vector{-x, 0, z};
  const Vector up{shift, size.y, 0};
  const Vector e = foot + up + Vector{-tx, 0, -tz}, f = foot + up + Vector{tx, 0, -tz},
               g = foot + up + Vector{tx, 0, tz}, h = foot + up + Vector{-tx, 0, tz};
  quad(h, g, f, e);
  quad(a, b, c, d);
  quad(d, c, g, h);
  quad(b, a, e, f);
  quad(c, b, f, g);
  quad(a, d, h, e);
}

void Model::prism(const std::vector<Vector>& outline, float z, float width, float bevel) {
  const std::vector<Vector> points = counterClockwise(outline);
  Vector middle;  // towards which the rim leans
  for (const Vector& point : points) middle += point * (1.f / points.size());
  const auto at = [&](size_t i, int side) {
    Vector p = points[i % points.size()];
    if (bevel > 0) p = p + unit(middle - p) * (side == 0 || side == 3 ? bevel : 0);
    const float depth[] = {-width / 2, -width / 2 + bevel, width / 2 - bevel, width / 2};
    return Vector{p.x, p.y, z + depth[side]};
  };
  for (size_t i = 0; i < points.size(); ++i) {
    quad(at(i, 1), at(i + 1, 1), at(i + 1, 2), at(i, 2));
    if (bevel > 0) {
      quad(at(i, 0), at(i + 1, 0), at(i + 1, 1), at(i, 1));
      quad(at(i, 2), at(i + 1, 2), at(i + 1, 3), at(i, 3));
    }
  }
  for (const auto& [a, b, c] : ears(points)) {
    triangle(at(a, 3), at(b, 3), at(c, 3));
    triangle(at(a, 0), at(c, 0), at(b, 0));
  }
}

void Model::plates(const std::vector<Vector>& outline) {
  const auto points = counterClockwise(outline);
  const auto at = [&](size_t i, float side) {
    const Vector p = points[i % points.size()];
    return Vector{p.x, p.y, p.z * side};
  };
  for (size_t i = 0; i < points.size(); ++i) quad(at(i, -1), at(i + 1, -1), at(i + 1, 1), at(i, 1));
  for (const auto& [a, b, c] : ears(points)) {
    triangle(at(a, 1), at(b, 1), at(c, 1));
    triangle(at(a, -1), at(c, -1), at(b, -1));
  }
}

void Model::lathe(Vector foot, Vector axis, const std::vector<std::pair<float, float>>& profile,
                  int sides) {
  axis = unit(axis);
  const Vector side =
      unit(cross(axis, std::fabs(axis.y) < 0.9f ? Vector{0, 1, 0} : Vector{1, 0, 0}));
  const Vector other = cross(axis, side);
  for (size_t k = 0; k + 1 < profile.size(); ++k) {
    const auto [r0, t0] = profile[k];
    const auto [r1, t1] = profile[k + 1];
    const float slopeLength = std::hypot(r1 - r0, t1 - t0);
    if (slopeLength == 0) continue;
    for (int i = 0; i < sides; ++i) {
      const auto direction = [&](int step) {
        const float angle = kTurn * step / sides;
        return side * std::cos(angle) + other * std::sin(angle);
      };
      const Vector da = direction(i), db = direction(i + 1);
      const auto normal = [&](Vector d) {
        return unit(d * ((t1 - t0) / slopeLength) - axis * ((r1 - r0) / slopeLength));
      };
      const Vector a = foot + da * r0 + axis * t0, b = foot + db * r0 + axis * t0;
      const Vector c = foot + db * r1 + axis * t1, d = foot + da * r1 + axis * t1;
      add({a, b, c}, {normal(da), normal(db), normal(db)});
      add({a, c, d}, {normal(da), normal(db), normal(da)});
    }
  }
}

void Model::tube(Vector from, Vector to, float radius, int sides) {
  const float l = length(to - from);
  lathe(from, to - from, {{0, 0}, {radius, 0}, {radius, l}, {0, l}}, sides);
}

void Model::ball(Vector middle, Vector radius, int sides) {
  const auto point = [&](int i, int j) {
    const float a = kTurn * i / sides, b = kTurn / 2 * j / (sides / 2);
    return Vector{std::sin(b) * std::cos(a), std::cos(b), std::sin(b) * std::sin(a)};
  };
  const auto normal = [&](Vector v) {
    return unit({v.x / radius.x, v.y / radius.y, v.z / radius.z});
  };
  for (int i = 0; i < sides; ++i)
    for (int j = 0; j < sides / 2; ++j) {
      const Vector a = point(i, j), b = point(i + 1, j), c = point(i + 1, j + 1),
                   d = point(i, j + 1);
      add({middle + a * radius, middle + b * radius, middle + c * radius},
          {normal(a), normal(b), normal(c)});
      add({middle + a * radius, middle + c * radius, middle + d * radius},
          {normal(a), normal(c), normal(d)});
    }
}

void Model::loft(const std::vector<Vector>& lower, const std::vector<Vector>& upper) {
  const size_t count = lower.size();
  Vector middle;
  for (const Vector& p : upper) middle += p * (1.f / count);
  for (size_t i = 0; i < count; ++i) {
    const size_t next = (i + 1) % count;
    quad(upper[i], upper[next], lower[next], lower[i]);
    triangle(upper[next], upper[i], middle);
  }
}

void Model::skin(const std::vector<std::vector<Vector>>& rings) {
  const size_t count = rings[0].size(), top = rings.size() - 1;
  const auto normal = [&](size_t level, size_t i) {
    const Vector along = rings[level][(i + 1) % count] - rings[level][(i + count - 1) % count],
                 up = rings[std::min(level + 1, top)][i] - rings[level ? level - 1 : 0][i];
    return unit(cross(up, along));
  };
  Vector middle;
  for (const Vector& p : rings[top]) middle += p * (1.f / count);
  for (size_t i = 0; i < count; ++i) {
    const size_t next = (i + 1) % count;
    for (size_t level = 0; level < top; ++level) {
      const Vector a = rings[level][i], b = rings[level][next], c = rings[level + 1][next],
                   d = rings[level + 1][i];
      const Vector na = normal(level, i), nb = normal(level, next), nc = normal(level + 1, next),
                   nd = normal(level + 1, i);
      add({a, b, c}, {na, nb, nc});
      add({a, c, d}, {na, nc, nd});
    }
    triangle(rings[top][next], rings[top][i], middle);
  }
}
