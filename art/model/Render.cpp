#include "model/Render.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <limits>

namespace {

constexpr float kFar = std::numeric_limits<float>::max();
constexpr int kStroke = 2;  // size of a brush stroke in samples

struct View {
  Vector right, up, forward, eye;
  float scale;  // pixels for a unit; with perspective, at distance 1
  float middleX, middleY;
  bool isFlat;

  // Screen x and y, and a depth that is linear on the screen.
  Vector project(Vector p) const {
    const Vector v = p - eye;
    const float depth = dot(v, forward);
    const float s = isFlat ? scale : scale / std::max(depth, 0.01f);
    return {middleX + dot(v, right) * s, middleY - dot(v, up) * s,
            isFlat ? depth : -1 / std::max(depth, 0.01f)};
  }
  float distance(float depth) const { return isFlat ? depth : -1 / depth; }
  // What is seen at a place of the screen, so far away.
  Vector place(float x, float y, float distance) const {
    const float s = isFlat ? 1 / scale : distance / scale;
    return eye + right * ((x - middleX) * s) + up * ((middleY - y) * s) + forward * distance;
  }
};

View look(const Camera& camera, int width, int height) {
  const float turn = camera.turn * 0.0174533f, tilt = camera.tilt * 0.0174533f;
  const Vector back{std::cos(turn) * std::cos(tilt), std::sin(tilt),
                    std::sin(turn) * std::cos(tilt)};
  View view;
  view.forward = back * -1;
  view.right = unit(cross(view.forward, {0, 1, 0}));
  view.up = cross(view.right, view.forward);
  view.isFlat = camera.distance == 0;
  view.eye = camera.target + back * (view.isFlat ? 1000 : camera.distance);
  view.scale = width / camera.span * (view.isFlat ? 1 : camera.distance);
  view.middleX = width / 2.f;
  view.middleY = height / 2.f;
  return view;
}

// Places spread evenly over a disc of radius 1, from its middle outwards.
template <int count>
std::array<Vector, count> makeDisc() {
  std::array<Vector, count> disc;
  for (int i = 0; i < count; ++i) {
    const float r = std::sqrt((i + 0.5f) / count);
    disc[i] = {std::cos(i * 2.4f) * r, std::sin(i * 2.4f) * r, 0};
  }
  return disc;
}

// What each sample of the picture sees.
struct Film {
  int width, height;
  std::vector<float> depth;  // later the distance
  std::vector<Vector> normal;
  std::vector<short> material;

  Film(int w, int h, bool keepsSurface)
      : width(w),
        height(h),
        depth(size_t(w) * h, kFar),
        normal(keepsSurface ? depth.size() : 0),
        material(keepsSurface ? depth.size() : 0, -1) {}
};

void draw(const Model& model, const View& view, Film& film) {
  for (const Triangle& triangle : model.triangles) {
    Vector p[3];
    bool isBehind = false;
    for (int i = 0; i < 3; ++i) {
      isBehind |= !view.isFlat && dot(triangle.corner[i] - view.eye, view.forward) < 0.05f;
      p[i] = view.project(triangle.corner[i]);
    }
    if (isBehind) continue;
    const float area =
        (p[1].x - p[0].x) * (p[2].y - p[0].y) - (p[1].y - p[0].y) * (p[2].x - p[0].x);
    if (std::fabs(area) < 1e-6f) continue;
    const int x0 = std::max(0, int(std::floor(std::min({p[0].x, p[1].x, p[2].x}))));
    const int x1 = std::min(film.width - 1, int(std::ceil(std::max({p[0].x, p[1].x, p[2].x}))));
    const int y0 = std::max(0, int(std::floor(std::min({p[0].y, p[1].y, p[2].y}))));
    const int y1 = std::min(film.height - 1, int(std::ceil(std::max({p[0].y, p[1].y, p[2].y}))));
    // How much the second and the third corner count; both change evenly along a row.
    const float bStep = (p[2].y - p[0].y) / area, cStep = (p[0].y - p[1].y) / area;
    for (int y = y0; y <= y1; ++y) {
      const float sx = x0 + 0.5f - p[0].x, sy = y + 0.5f - p[0].y;
      const float bStart = sx * bStep - sy * (p[2].x - p[0].x) / area,
                  cStart = sx * cStep + sy * (p[1].x - p[0].x) / area;
      float from = 0, to = float(x1 - x0);
      for (const auto& [start, step] :
           {std::pair{bStart, bStep}, {cStart, cStep}, {1 - bStart - cStart, -bStep - cStep}}) {
        if (step > 0) from = std::max(from, -start / step);
        if (step < 0) to = std::min(to, -start / step);
        if (step == 0 && start < 0) to = -1;
      }
      if (from > to) continue;
      for (int x = x0 + int(std::ceil(from)); x <= x0 + to; ++x) {
        const float b = bStart + (x - x0) * bStep, c = cStart + (x - x0) * cStep, a = 1 - b - c;
        const float depth = p[0].z * a + p[1].z * b + p[2].z * c;
        const size_t at = size_t(y) * film.width + x;
        if (depth >= film.depth[at]) continue;
        film.depth[at] = depth;
        if (film.normal.empty()) continue;
        film.normal[at] = triangle.normal[0] * a + triangle.normal[1] * b + triangle.normal[2] * c;
        film.material[at] = short(triangle.material);
      }
    }
  }
}

struct Look {
  Vector colour;
  float glow, shine;
};

Look lookOf(const Material& m, Vector p, Vector n) {
  Look look{m.colour, m.glow, m.shine};
  const Vector q = p * (1 / m.size);
  const float along = std::fabs(n.x) > std::fabs(n.z) ? q.z : q.x;
  switch (m.pattern) {
    case Pattern::Plain:
      break;
    case Pattern::Camouflage: {
      const float a = clouds(q, 3), b = clouds(q + Vector{31, 17, 5}, 3);
      look.colour = mix(look.colour, m.second, smooth(0.53f, 0.56f, a));
      look.colour = mix(look.colour, m.third, smooth(0.57f, 0.6f, b));
      break;
    }
    case Pattern::Ground: {
      look.colour = mix(look.colour, m.second, smooth(0.4f, 0.62f, clouds(q, 5)));
      look.colour =
          mix(look.colour, m.third, smooth(0.5f, 0.7f, clouds(q * 3 + Vector{9, 9, 9}, 4)) * 0.8f);
      look.colour = look.colour * (0.82f + 0.36f * clouds(q * 11, 2));
      break;
    }
    case Pattern::Planks: {
      const float board = std::floor(n.y > 0.7f ? q.z : q.y);
      look.colour = mix(look.colour, m.second, random(int(board), 3));
      const float edge = (n.y > 0.7f ? q.z : q.y) - board;
      look.colour =
          look.colour * (edge < 0.12f ? 0.45f : 0.85f + 0.3f * noise({along * 1.5f, board * 9, 0}));
      break;
    }
    case Pattern::Bricks: {
      const float row = std::floor(q.y * 2), shifted = along + (int(row) & 1) * 0.5f,
                  brick = std::floor(shifted);
      look.colour = mix(look.colour, m.second, random(int(brick) * 7, int(row)));
      if (q.y * 2 - row < 0.16f || shifted - brick < 0.08f) look.colour = m.third;
      break;
    }
    case Pattern::Tiles: {
      const float slope = n.y > 0.98f ? q.z : q.y * 2, row = std::floor(slope);
      look.colour = mix(look.colour, m.second,
                        random(int(std::floor(along * 2 + (int(row) & 1) * 0.5f)), int(row)));
      look.colour = look.colour * (0.62f + 0.5f * (slope - row));
      break;
    }
    case Pattern::Leaves:
      look.colour =
          mix(mix(look.colour, m.second, noise(q * 3)), m.third, smooth(0.6f, 0.9f, noise(q * 9)));
      break;
    case Pattern::Paving: {  // old stones, each a little off its row, with dirt over them
      const float row = std::floor(q.z), shifted = q.x + random(int(row), 1),
                  stone = std::floor(shifted), u = shifted - stone, v = q.z - row;
      look.colour = mix(look.colour, m.second, random(int(stone), int(row)));
      const float joint = std::min({u, 1 - u, v, 1 - v}) + 0.05f * (noise(q * 5) - 0.5f);
      look.colour = mix(m.third * 0.6f, look.colour, smooth(0.03f, 0.1f, joint));
      look.colour = mix(look.colour, m.third, smooth(0.5f, 0.72f, clouds(q * 0.22f, 4)) * 0.8f);
      break;
    }
    case Pattern::Map: {  // land, lowland and water, with contour lines, a grid and a front
      const float up = n.y > 0.7f ? q.z : q.y, h = clouds(q * 0.55f + Vector{4, 2, 7}, 5);
      const auto drawn = [&](float from, float half, Vector ink, float strength) {
        look.colour = mix(look.colour, ink, strength * smooth(half, half * 0.4f, std::fabs(from)));
      };
      const Vector ink{0.1f, 0.07f, 0.04f};
      look.colour = mix(m.second, look.colour, smooth(0.42f, 0.6f, h));
      if (h > 0.4f) drawn(h * 22 - std::round(h * 22), 0.13f, ink, 0.3f);
      look.colour = mix(m.third, look.colour, smooth(0.395f, 0.401f, h));
      drawn(h - 0.4f, 0.007f, ink, 0.6f);
      drawn(along - std::round(along), 0.016f, ink, 0.45f);
      drawn(up - std::round(up), 0.016f, ink, 0.45f);
      const float front = clouds(q * 0.3f + Vector{5, 9, 2}, 2) - 0.52f;
      drawn(front, 0.005f, {0.5f, 0.03f, 0.02f}, 0.9f);
      break;
    }
    case Pattern::Water: {
      const float ripple = clouds({q.x * 2, 0, q.z * 7}, 3);
      look.colour = mix(look.colour, m.second, 0.45f * smooth(0.4f, 0.8f, ripple));
      break;
    }
  }
  return look;
}

// How far inside the sign a place is, measured from its middle in units of its size.
float insideMark(Mark mark, float u, float v) {
  if (mark == Mark::Cross) {
    u = std::fabs(u), v = std::fabs(v);
    return std::max(std::min(0.32f - u, 1 - v), std::min(0.32f - v, 1 - u));
  }
  constexpr float point = 1.2566371f;  // a star has five
  const float turn = std::atan2(u, v), r = std::hypot(u, v),
              a = std::fabs(turn - point * std::round(turn / point));
  return 0.309f * (1 - r * std::cos(a)) - 0.951f * r * std::sin(a);
}

Vector skyAt(const Sky& sky, Vector direction, Vector sunAt) {
  const float height = std::max(0.f, direction.y);
  Vector colour = mix(sky.horizon, sky.top, std::pow(std::min(1.f, height * 2.2f), 0.6f));
  const float towardsSun = std::max(0.f, dot(direction, sunAt));
  colour += sky.sun * (std::pow(towardsSun, 6.f) * 0.35f + std::pow(towardsSun, 60.f) * 0.7f);
  if (sky.clouds > 0) {
    const Vector p{direction.x / (height + 0.12f), 0, direction.z / (height + 0.12f)};
    const float thick = clouds(p * 1.1f, 6), lit = clouds(p * 1.1f + sunAt * 0.12f, 6);
    const float cover = smooth(0.62f - sky.clouds * 0.3f, 0.78f - sky.clouds * 0.12f, thick);
    const Vector cloud =
        mix(sky.horizon * 0.62f, sky.horizon + sky.sun * 0.5f, smooth(-0.08f, 0.1f, thick - lit));
    colour = mix(colour, cloud, cover * smooth(0.f, 0.12f, height));
  }
  return colour;
}

float screen(float value) {
  value = std::max(0.f, value);
  // Soft shoulder, so that bright places keep their colour.
  value = value * (2.51f * value + 0.03f) / (value * (2.43f * value + 0.59f) + 0.14f);
  return std::pow(std::min(1.f, value), 1 / 2.2f);
}

// Gives every pixel the mean of its calmest neighbour quarter: flat strokes with firm edges.
void paintOver(std::vector<Vector>& colour, std::vector<float>& cover, int width, int height,
               int size) {
  // The sums over the squares that begin `size` before a pixel and at it are those of its quarters.
  constexpr int channels = 5;  // colour, its square, cover
  const size_t squares = size_t(width + size) * channels;
  std::vector<float> line((width + 2 * size) * channels);  // a row of pixels, clear at its ends
  std::vector<std::vector<float>> across(size + 1), sums(size + 1);  // of the latest rows
  const auto slot = [size](int y) { return size_t(y + size) % size_t(size + 1); };
  const auto readRow = [&](int y) {
    std::vector<float>& row = across[slot(y)];
    row.assign(squares, 0);
    if (y >= height) return;
    for (int x = 0; x < width; ++x) {
      const Vector c = colour[size_t(y) * width + x];
      float* at = &line[size_t(x + size) * channels];
      at[0] = c.x, at[1] = c.y, at[2] = c.z, at[3] = dot(c, c);
      at[4] = cover[size_t(y) * width + x];
    }
    for (int i = 0; i <= size; ++i) {
      const float* from = &line[size_t(i) * channels];
      for (size_t k = 0; k < squares; ++k) row[k] += from[k];
    }
  };
  for (auto& row : across) row.assign(squares, 0);
  for (int y = -size; y < height; ++y) {
    readRow(y + size);
    std::vector<float>& sum = sums[slot(y)];
    sum.assign(squares, 0);
    for (const auto& row : across)
      for (size_t k = 0; k < squares; ++k) sum[k] += row[k];
    if (y < 0) continue;
    for (int x = 0; x < width; ++x) {
      float least = kFar;
      for (const int top : {y, y - size}) {
        const int high = std::min(top + size, height - 1) - std::max(top, 0) + 1;
        for (const int left : {x, x - size}) {
          const int wide = std::min(left + size, width - 1) - std::max(left, 0) + 1;
          const float* part = &sums[slot(top)][size_t(left + size) * channels];
          const float share = 1.f / float(high * wide);
          const Vector mean = Vector{part[0], part[1], part[2]} * share;
          const float spread = part[3] * share - dot(mean, mean);
          if (spread >= least) continue;
          least = spread;
          colour[size_t(y) * width + x] = mean;
          cover[size_t(y) * width + x] = part[4] * share;
        }
      }
    }
  }
}

struct Shade {
  Vector colour;  // times cover
  float cover = 0;
};

// Lights what each sample of the film shows.
class Lighting {
 public:
  Lighting(const Model& model, const Camera& camera, const Setting& setting, int w, int h)
      : model_(model),
        setting_(setting),
        view_(look(camera, w, h)),
        film_(w, h, true),
        span_(camera.span),
        reach_(camera.span * 0.035f),
        shadow_(w > 1000 ? 2048 : 1024, w > 1000 ? 2048 : 1024, false) {
    draw(model, view_, film_);
    for (float& depth : film_.depth)
      if (depth < kFar) depth = view_.distance(depth);
    unitPixels_ = view_.scale / (view_.isFlat ? 1 : std::max(camera.distance, 0.01f));
    toSun_ = unit(view_.right * setting.sunFrom.x + Vector{0, 1, 0} * setting.sunFrom.y +
                  unit(Vector{view_.forward.x, 0, view_.forward.z}) * -setting.sunFrom.z);
    lookFromSun();
  }

  const View& view() const { return view_; }
  const Film& film() const { return film_; }

  // Whether two samples show the same surface, so that one may stand for the other.
  bool areAlike(size_t a, size_t b) const {
    return film_.material[a] == film_.material[b] &&
           (film_.material[a] < 0 || (dot(film_.normal[a], film_.normal[b]) > 0.97f &&
                                      std::fabs(film_.depth[a] - film_.depth[b]) < reach_ * 0.4f));
  }

  Shade shade(int x, int y) const {
    const size_t at = size_t(y) * film_.width + x;
    if (film_.material[at] < 0) return setting_.hasSky ? Shade{sky(x, y), 1} : Shade{};

    const float distance = film_.depth[at];
    const Vector p = view_.place(x + 0.5f, y + 0.5f, distance);
    const Vector toEye = view_.isFlat ? view_.forward * -1 : unit(view_.eye - p);
    Vector n = unit(film_.normal[at]);
    if (dot(n, toEye) < 0) n = n * -1;
    const Material& material = model_.materials[size_t(film_.material[at])];
    const float open = openness(x, y, p, n, distance), facing = std::max(0.f, dot(n, toSun_));
    const float lit = facing > 0 ? sunlight(p, n, random(x, y) * 6.28f) : 0;
    if (material.isShadow) {
      const float edge =
          std::min({x, film_.width - x, y, film_.height - y}) / (0.06f * film_.width);
      // What stands on the ground darkens it all around, wherever the sun is.
      const float beside = std::max({0.f, low_.x - p.x, p.x - high_.x}),
                  before = std::max({0.f, low_.z - p.z, p.z - high_.z});
      const float near =
          std::exp(-(beside * beside + before * before) / (extent_ * extent_ * 0.0045f));
      const float cast = 0.62f * (1 - lit * std::min(1.f, facing * 2)) + 0.38f * (1 - open);
      return {{}, std::min(1.f, edge) * std::max(cast, setting_.besideDark * near)};
    }

    Look look = lookOf(material, p, n);
    if (material.mark != Mark::None && std::fabs(n.z) > 0.45f) {
      const float u = (p.x - material.markAt.x) / material.markAt.z,
                  v = (p.y - material.markAt.y) / material.markAt.z;
      const float inside = insideMark(material.mark, u, v);
      if (inside > 0) look.colour = inside < 0.08f ? material.markEdge : material.markColour;
    }
    const Vector albedo = weathered(look.colour, material, x, y, p, n, distance);
    const Vector half = unit(toSun_ + toEye);
    const float gloss = std::pow(std::max(0.f, dot(n, half)), 6 + look.shine * 60) * look.shine;
    Vector colour = albedo * setting_.sun * (facing * lit);
    colour += albedo * mix(setting_.groundLight, setting_.skyLight, n.y * 0.5f + 0.5f) * open;
    colour += mix({1, 1, 1}, albedo * 3, material.metal) * setting_.sun * (gloss * lit * 0.9f);
    if (material.metal > 0) {  // a bright band where the sky mirrors
      const Vector mirrored = n * (2 * dot(n, toEye)) - toEye;
      colour +=
          albedo * setting_.skyLight * (smooth(-0.1f, 0.5f, mirrored.y) * open * 1.6f * look.shine);
    }
    const float away = 1 - std::max(0.f, dot(n, toEye));
    colour += (albedo + Vector{0.03f, 0.03f, 0.03f}) * setting_.skyLight *
              (away * away * away * open * std::max(0.f, n.y * 0.5f + 0.6f) * 1.3f);
    for (const PointLight& lamp : setting_.lamps) {
      const Vector way = lamp.where - p;
      const float l = length(way);
      if (l >= lamp.reach) continue;
      const float falloff = 1 - l / lamp.reach;
      colour += albedo * lamp.colour *
                (std::max(0.f, dot(way, n) / l * 0.8f + 0.2f) * falloff * falloff * open);
    }
    colour += look.colour * look.glow;
    if (setting_.hazeTo > setting_.hazeFrom)
      colour =
          mix(colour, setting_.haze, smooth(setting_.hazeFrom, setting_.hazeTo, distance) * 0.95f);
    return {colour, 1};
  }

 private:
  void lookFromSun() {
    Vector low{kFar, kFar, kFar}, high{-kFar, -kFar, -kFar};
    for (const Triangle& triangle : model_.triangles) {
      if (!model_.materials[size_t(triangle.material)].isFitted) continue;
      for (const Vector& p : triangle.corner) {
        low = {std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)};
      }
    }
    // What it stands on: tracks and wheels, not what it reaches out with.
    low_ = high;
    high_ = low;
    for (const Triangle& triangle : model_.triangles) {
      if (!model_.materials[size_t(triangle.material)].isFitted) continue;
      for (const Vector& p : triangle.corner) {
        if (p.y > low.y + 0.12f * (high.y - low.y)) continue;
        low_ = {std::min(low_.x, p.x), low.y, std::min(low_.z, p.z)};
        high_ = {std::max(high_.x, p.x), low.y, std::max(high_.z, p.z)};
      }
    }
    extent_ = std::max(length(high - low), 0.001f);
    sun_.forward = toSun_ * -1;
    sun_.right = unit(cross(sun_.forward, {0, 1, 0}));
    sun_.up = cross(sun_.right, sun_.forward);
    sun_.isFlat = true;
    sun_.eye = (low + high) * 0.5f + toSun_ * extent_;
    sun_.scale = shadow_.width / extent_;
    sun_.middleX = sun_.middleY = shadow_.width / 2.f;
    draw(model_, sun_, shadow_);
  }

  Vector sky(int x, int y) const {
    return skyAt(setting_.sky, unit(view_.place(x + 0.5f, y + 0.5f, 1) - view_.eye), toSun_);
  }

  // From 1 on open ground down to 0.15 in a corner.
  float openness(int x, int y, Vector p, Vector n, float distance) const {
    constexpr int rays = 12;
    static const auto disc = makeDisc<rays>();
    const float radius = reach_ * (view_.isFlat ? unitPixels_ : view_.scale / distance),
                turn = random(x, y) * 6.28f, c = std::cos(turn) * radius,
                s = std::sin(turn) * radius;
    float closed = 0;
    for (const Vector& ray : disc) {
      const int sx = int(x + ray.x * c - ray.y * s), sy = int(y + ray.x * s + ray.y * c);
      if (sx < 0 || sy < 0 || sx >= film_.width || sy >= film_.height) continue;
      const size_t other = size_t(sy) * film_.width + sx;
      if (std::fabs(film_.depth[other] - distance) > reach_ * 2.5f) continue;
      const Vector towards = view_.place(sx + 0.5f, sy + 0.5f, film_.depth[other]) - p;
      const float above = dot(towards, n), l = length(towards);
      if (above > 0.12f * l && l < reach_ * 2.5f)
        closed += (above / l - 0.12f) * smooth(reach_ * 2.5f, reach_ * 0.5f, l);
    }
    return std::max(0.15f, 1 - closed * 2.1f / rays);
  }

  // How much of the sun reaches a place past what stands before it.
  float sunlight(Vector p, Vector n, float turn) const {
    const Vector from = sun_.project(p + n * (extent_ * 0.0022f));
    constexpr int rays = 16;
    static const auto disc = makeDisc<rays>();  // so that shadows end softly
    const float c = std::cos(turn) * 3, s = std::sin(turn) * 3;
    int lit = 0;
    for (int ray = 1; ray <= rays; ++ray) {
      const Vector& way = disc[rays - ray];
      const int x = int(from.x + way.x * c - way.y * s), y = int(from.y + way.x * s + way.y * c);
      const bool isInside = x >= 0 && y >= 0 && x < shadow_.width && y < shadow_.height;
      lit += !isInside || shadow_.depth[size_t(y) * shadow_.width + x] > from.z - extent_ * 0.0012f;
      if (ray == 4 && lit % 4 == 0) return lit / 4;  // all around agree: no shadow ends here
    }
    return float(lit) / rays;
  }

  // Rubbed bright on edges, grimy in corners, streaked by rain, muddy below.
  Vector weathered(Vector albedo, const Material& material, int x, int y, Vector p, Vector n,
                   float distance) const {
    const int step = std::max(1, std::min(film_.width, film_.height) / 260);
    if (x >= step && y >= step && x + step < film_.width && y + step < film_.height &&
        material.wear > 0) {
      const auto near = [&](int dx, int dy) {
        const size_t other = size_t(y + dy) * film_.width + size_t(x + dx);
        const bool isSame =
            film_.material[other] >= 0 && std::fabs(film_.depth[other] - distance) < reach_ * 0.6f;
        return isSame ? film_.normal[other] : n;
      };
      const float bend = dot(near(step, 0) - near(-step, 0), view_.right) -
                         dot(near(0, step) - near(0, -step), view_.up);
      const float rough = clouds(p * (14 / span_), 3);
      const float rubbed = std::max(0.f, bend) * smooth(0.3f, 0.7f, rough) * material.wear;
      albedo = mix(albedo, albedo * 2.1f + Vector{0.06f, 0.055f, 0.045f}, std::min(1.f, rubbed));
      albedo =
          albedo * ((1 - std::min(0.55f, std::max(0.f, -bend) * 0.6f)) * (0.7f + 0.55f * rough));
      if (std::fabs(n.y) < 0.6f)
        albedo =
            albedo * (0.84f + 0.3f * noise({(p.x + p.z) * (60 / span_), p.y * (7 / span_), 3}));
    }
    if (material.mud > 0 && p.y < material.mud)
      albedo =
          mix(albedo, {0.13f, 0.095f, 0.06f},
              0.8f * smooth(0.25f, 0.75f, clouds(p * (26 / span_), 3) + 0.5f - p.y / material.mud));
    return albedo;
  }

  const Model& model_;
  const Setting& setting_;
  Vector low_, high_;
  View view_, sun_;
  Film film_;
  float span_, reach_;  // how far the dark of a corner reaches
  Film shadow_;
  float unitPixels_ = 1, extent_ = 1;
  Vector toSun_;
};

using Colours = std::vector<Vector>;

// Smoke and fire, the farthest first.
void addPuffs(const Setting& setting, const Lighting& lighting, Colours& colours,
              std::vector<float>& cover, int width, int height) {
  const View& view = lighting.view();
  const Film& film = lighting.film();
  std::vector<Puff> puffs = setting.puffs;
  std::sort(puffs.begin(), puffs.end(),
            [&](const Puff& a, const Puff& b) { return dot(a.where - b.where, view.forward) > 0; });
  for (const Puff& puff : puffs) {
    const Vector middle = view.project(puff.where);
    const float distance = view.distance(middle.z);
    if (!view.isFlat && distance < 1) continue;
    const float radius = puff.radius * (view.isFlat ? view.scale : view.scale / distance);
    const float px = middle.x, py = middle.y;
    for (int y = std::max(0, int(py - radius)); y < std::min(float(height), py + radius); ++y)
      for (int x = std::max(0, int(px - radius)); x < std::min(float(width), px + radius); ++x) {
        const float u = (x - px) / radius, v = (y - py) / radius, r = std::sqrt(u * u + v * v);
        if (r >= 1) continue;
        const size_t pixel = size_t(y) * width + x;
        const float before =
            film.material[pixel] < 0
                ? 1
                : smooth(-puff.radius * 0.4f, puff.radius * 0.5f, film.depth[pixel] - distance);
        if (before == 0) continue;
        const float grain =
            clouds({u * 1.7f + puff.where.x * 3, v * 1.7f + puff.where.y * 3, puff.where.z * 3}, 4);
        const float thick = puff.thickness * before * smooth(1, 0.7f, r) *
                            smooth(1, 0.15f, r + (0.5f - grain) * 1.3f);
        const float shape = std::max(0.f, 0.55f - 0.45f * v - 0.3f * u + (grain - 0.5f) * 1.2f);
        Vector colour =
            puff.colour * (puff.glow > 0 ? Vector{1, 1, 1} * puff.glow
                                         : setting.skyLight + setting.sun * (shape * 0.7f));
        if (setting.hazeTo > setting.hazeFrom && puff.glow == 0)
          colour =
              mix(colour, setting.haze, smooth(setting.hazeFrom, setting.hazeTo, distance) * 0.8f);
        colours[pixel] = mix(colours[pixel], colour, thick);
        cover[pixel] += (1 - cover[pixel]) * thick;
      }
  }
}

// Bright places shine out over what is beside them.
void bloom(Colours& colours, int width, int height) {
  constexpr int step = 4;  // a glow needs no detail
  const int w = width / step, h = height / step, reach = std::max(1, w / 45);
  Colours glow(size_t(w) * h), next(glow.size());
  for (int y = 0; y < h; ++y)
    for (int x = 0; x < w; ++x) {
      const Vector c = colours[size_t(y * step) * width + x * step];
      const float bright = std::max({c.x, c.y, c.z});
      glow[size_t(y) * w + x] =
          c * (std::min(3.f, std::max(0.f, bright - 0.85f)) / (bright + 0.01f));
    }
  for (int pass = 0; pass < 6; ++pass) {  // three times along each side: as soft as a bell
    const bool isAcross = pass % 2;
    const int length = isAcross ? w : h, stride = isAcross ? 1 : w;
    for (int line = 0; line < (isAcross ? h : w); ++line) {
      const size_t start = isAcross ? size_t(line) * w : size_t(line);
      const auto at = [&](int i) {
        return glow[start + size_t(std::clamp(i, 0, length - 1)) * stride];
      };
      Vector sum;
      for (int i = -reach; i <= reach; ++i) sum += at(i);
      for (int i = 0; i < length; ++i) {
        next[start + size_t(i) * stride] = sum * (1.f / (2 * reach + 1));
        sum += at(i + reach + 1) + at(i - reach) * -1;
      }
    }
    std::swap(glow, next);
  }
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      const float u = std::clamp(float(x) / step - 0.5f, 0.f, w - 1.001f),
                  v = std::clamp(float(y) / step - 0.5f, 0.f, h - 1.001f);
      const int i = int(u), j = int(v);
      const Vector* at = &glow[size_t(j) * w + i];
      colours[size_t(y) * width + x] +=
          mix(mix(at[0], at[1], u - i), mix(at[w], at[w + 1], u - i), v - j) * 0.7f;
    }
}

// From light to what a screen shows, with firm darks.
void develop(Colours& colours, const std::vector<float>& cover, float exposure) {
  for (size_t i = 0; i < colours.size(); ++i) {
    if (cover[i] == 0) continue;
    const Vector c = colours[i] * (exposure / std::max(cover[i], 0.001f));
    const Vector shown{screen(c.x), screen(c.y), screen(c.z)};
    const auto firm = [](float v) { return v + (smooth(0, 1, v) - v) * 0.4f; };
    const float grey = firm(dot(shown, {0.3f, 0.55f, 0.15f}));
    colours[i] =
        mix({firm(shown.x), firm(shown.y), firm(shown.z)}, {grey, grey, grey}, 0.1f) * cover[i];
  }
}

Surface toSurface(const Colours& colours, const std::vector<float>& cover, int width, int height) {
  Surface surface = emptySurface(width, height);
  unsigned char* data = cairo_image_surface_get_data(surface.get());
  const int stride = cairo_image_surface_get_stride(surface.get());
  const auto part = [](float value) { return uint32_t(std::clamp(value, 0.f, 1.f) * 255 + 0.5f); };
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      const Vector c = colours[size_t(y) * width + x];
      const uint32_t a = part(cover[size_t(y) * width + x]);
      const uint32_t value = a << 24 | std::min(a, part(c.x)) << 16 | std::min(a, part(c.y)) << 8 |
                             std::min(a, part(c.z));
      std::memcpy(data + y * stride + x * 4, &value, 4);
    }
  cairo_surface_mark_dirty(surface.get());
  return surface;
}

}  // namespace

Camera fitted(const Model& model, Camera camera, int width, int height) {
  // With perspective the camera's move changes what it sees, so it takes some steps.
  for (int step = 0; step < (camera.distance == 0 ? 1 : 4); ++step) {
    const View view = look(camera, 1, 1);
    float left = kFar, right = -kFar, top = -kFar, bottom = kFar;
    for (const Triangle& triangle : model.triangles) {
      if (!model.materials[size_t(triangle.material)].isFitted) continue;
      for (const Vector& corner : triangle.corner) {
        const Vector v = corner - camera.target;
        const float size =
            view.isFlat ? 1 : camera.distance / std::max(1.f, dot(corner - view.eye, view.forward));
        left = std::min(left, dot(v, view.right) * size);
        right = std::max(right, dot(v, view.right) * size);
        bottom = std::min(bottom, dot(v, view.up) * size);
        top = std::max(top, dot(v, view.up) * size);
      }
    }
    camera.target += view.right * ((left + right) / 2) + view.up * ((top + bottom) / 2);
    camera.span = std::max(right - left, (top - bottom) * width / height) * 1.04f;
  }
  return camera;
}

Surface renderModel(const Model& model, const Camera& camera, const Setting& setting, int width,
                    int height) {
  // For each pixel, along each side. A large picture is fine enough as it is.
  const int samples = width * height > 2'000'000 ? 1 : 2;
  const int w = width * samples, h = height * samples;
  const Lighting lighting(model, camera, setting, w, h);
  // Finished as fine as it was sampled and made smaller last, which keeps every edge soft.
  Colours colours(size_t(w) * h);
  std::vector<float> cover(colours.size());
  const int count = samples * samples;
  const auto placeOf = [w, samples](int x, int y, int sample) {
    return size_t(y * samples + sample / samples) * w + x * samples + sample % samples;
  };
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x)
      for (int i = 0; i < count; ++i) {
        const size_t place = placeOf(x, y, i);
        int same = 0;
        while (same < i && !lighting.areAlike(placeOf(x, y, same), place)) ++same;
        if (same < i) {
          colours[place] = colours[placeOf(x, y, same)];
          cover[place] = cover[placeOf(x, y, same)];
        } else {
          const Shade shade = lighting.shade(int(place % size_t(w)), int(place / size_t(w)));
          colours[place] = shade.colour;
          cover[place] = shade.cover;
        }
      }
  addPuffs(setting, lighting, colours, cover, w, h);
  if (setting.isPainted) bloom(colours, w, h);
  develop(colours, cover, setting.exposure);
  if (setting.isLightOnly)
    for (size_t i = 0; i < colours.size(); ++i)
      cover[i] = std::max({colours[i].x, colours[i].y, colours[i].z});
  if (setting.isPainted) paintOver(colours, cover, w, h, kStroke);

  Colours shown(size_t(width) * height);
  std::vector<float> shownCover(shown.size());
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      Vector& sum = shown[size_t(y) * width + x];
      float& covered = shownCover[size_t(y) * width + x];
      float all = 0;
      for (int j = -1; j < samples + 1; ++j)
        for (int i = -1; i < samples + 1; ++i) {
          const int sx = std::clamp(x * samples + i, 0, w - 1),
                    sy = std::clamp(y * samples + j, 0, h - 1);
          const auto weight = [samples](int k) { return k < 0 || k >= samples ? 1.f : 3.f; };
          const float share = weight(i) * weight(j);
          sum += colours[size_t(sy) * w + sx] * share;
          covered += cover[size_t(sy) * w + sx] * share;
          all += share;
        }
      sum = sum * (1 / all);
      covered /= all;
    }
  return toSurface(shown, shownCover, width, height);
}
