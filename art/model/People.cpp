#include "model/People.h"

#include <algorithm>
#include <cmath>
#include <map>

namespace {

float ball(Vector p, Vector middle, Vector radius) {
  const Vector q = p - middle;
  const float a = length({q.x / radius.x, q.y / radius.y, q.z / radius.z});
  const float b = length(
      {q.x / (radius.x * radius.x), q.y / (radius.y * radius.y), q.z / (radius.z * radius.z)});
  return b > 0 ? a * (a - 1) / b : -std::min({radius.x, radius.y, radius.z});
}
float ball(Vector p, Vector middle, float radius) {
  return length(p - middle) - radius;
}
float rod(Vector p, Vector from, Vector to, float radius, float end) {
  const Vector way = to - from;
  const float t = std::clamp(dot(p - from, way) / dot(way, way), 0.f, 1.f);
  return length(p - from - way * t) - (radius + (end - radius) * t);
}
float rod(Vector p, Vector from, Vector to, float radius) {
  return rod(p, from, to, radius, radius);
}
// Joined, or cut out, with a soft seam.
float join(float a, float b, float soft) {
  const float h = std::max(soft - std::fabs(a - b), 0.f) / soft;
  return std::min(a, b) - h * h * soft / 4;
}
float cut(float a, float b, float soft) {
  return -join(-a, b, soft);
}
Vector folded(Vector p) {
  return {std::fabs(p.x), p.y, p.z};
}

Vector flat(Vector p) {
  return {std::fabs(p.x), p.y, 0};
}

struct Face {
  bool isWoman;
  float jaw, chin, nose, brow;  // what makes people differ

  float skull(Vector p) const {
    float d = ball(p, {0, 0.42f, -0.12f}, {0.86f, 0.9f, 1.02f});
    d = join(d, ball(p, {0, -0.3f, 0.22f}, {0.66f * jaw, 0.84f, 0.72f}), 0.35f);
    return d;
  }
  float operator()(Vector point) const {
    const Vector p = folded(point);
    float d = skull(p);
    if (isWoman) {
      d = join(d, ball(p, {0.3f, -0.62f, 0.26f}, 0.3f), 0.4f);
      d = join(d, ball(p, {0, -0.98f * chin, 0.5f}, 0.2f), 0.35f);
      d = join(d, ball(p, {0.36f, -0.24f, 0.52f}, 0.28f), 0.3f);
    } else {
      d = join(d, ball(p, {0.42f * jaw, -0.68f, 0.16f}, 0.3f), 0.4f);
      d = join(d, ball(p, {0.1f, -1.02f * chin, 0.5f}, 0.22f), 0.4f);
      d = join(d, ball(p, {0.44f, -0.2f, 0.5f}, 0.24f), 0.3f);  // cheeks
    }
    d = join(d, rod(p, {0, 0.25f, 0.82f}, {0.42f, 0.27f, 0.68f}, isWoman ? 0.05f : 0.1f * brow),
             0.2f);
    d = cut(d, ball(p, {0.34f, 0.02f, 0.98f}, {0.25f, 0.2f, 0.2f}), 0.18f);  // sockets
    d = join(d,
             rod(p, {0, 0.14f, 0.82f}, {0, -0.3f, 0.97f + 0.06f * nose}, 0.065f,
                 isWoman ? 0.085f : 0.125f * nose),
             isWoman ? 0.16f : 0.12f);
    d = join(d, ball(p, {0.1f, -0.33f, 0.9f}, isWoman ? 0.055f : 0.085f), 0.07f);
    d = join(d, ball(p, {0, -0.6f, 0.72f}, {0.3f, 0.18f, 0.17f}), 0.2f);  // mouth
    const float ear = cut(ball(p, {0.88f, -0.02f, -0.08f}, {0.1f, 0.25f, 0.17f}),
                          ball(p, {0.97f, 0, -0.02f}, {0.06f, 0.16f, 0.1f}), 0.05f);
    d = join(d, ear, 0.06f);
    const float neck = isWoman ? 0.36f : 0.5f;
    return join(d, rod(p, {0, -0.7f, -0.3f}, {0, -2.4f, -0.34f}, neck, neck * 1.15f), 0.14f);
  }
};

Material cloth(Colour colour, float shine = 0.08f) {
  Material m = paint(colour, shine);
  m.wear = 0;
  return m;
}

// How somebody feels: above 0 glad, below 0 grim.
struct Mood {
  float mouth = 0, brow = 0, lids = 0;
};
const std::map<std::string, Mood> kMoods = {
    {"glad", {1, 0.5f, 0.25f}},    {"grim", {-1, -1, 0.35f}},     {"stern", {-0.45f, -0.7f, 0.1f}},
    {"wry", {0.55f, -0.3f, 0.4f}}, {"calm", {0.15f, 0.1f, 0.1f}}, {"keen", {0.3f, 0.7f, -0.2f}},
};
// How somebody holds the head, in degrees: turned aside, and leaning.
struct Pose {
  float turn = 0, lean = 0, shoulders = 0;
};
const std::map<std::string, Pose> kPoses = {
    {"aside", {-20, 3, 12}},
    {"away", {16, -3, -10}},
    {"leaning", {-6, 9, 4}},
    {"upright", {4, 0, -14}},
};

// What somebody wears below the head.
enum class Coat { Service, Tunic, Greatcoat, Leather, Battledress, Sweater };

class Person {
 public:
  Person(const std::vector<std::string>& parts, const PersonColours& colours)
      : parts_(parts), c(colours) {
    c.skin = mix(c.skin, {196, 128, 92}, 0.4);  // the light is strong
    c.coat = mix(c.coat, {92, 86, 70}, 0.3);    // wool is never bright
    // The same person looks the same in every picture; others differ a little.
    int seed = c.skin.red * 7 + c.hair.green * 3 + c.coat.blue;
    for (const auto& part : parts_) {
      if (const auto mood = kMoods.find(part); mood != kMoods.end())
        mood_ = mood->second;
      else if (const auto pose = kPoses.find(part); pose != kPoses.end())
        pose_ = pose->second;
      else
        seed = seed * 31 + int(part.size()) + part[0];
    }
    const auto some = [&](int i, float least, float most) {
      return least + (most - least) * random(seed, i);
    };
    face_ = {has("woman"), some(1, 0.92f, 1.1f), some(2, 0.97f, 1.06f), some(3, 0.85f, 1.2f),
             some(4, 0.8f, 1.25f)};
    if (face_.isWoman) face_.jaw = some(1, 0.88f, 0.96f), face_.chin = 0.96f;
    const int pick = int(some(5, 0, 2.99f));
    coat_ = has("peaked_cap") || has("fur_hat") ? Coat(pick)
            : has("side_cap")                   ? Coat(pick == 2 ? 4 : pick)
                                                : Coat(3 + pick);
  }

  Model build() {
    addFace();
    addHair();
    addHat();
    addBelongings();
    Model head = std::move(m);
    m = Model();
    if (has("coat")) addCoat();
    const float lean = pose_.lean * 0.0174533f, c = std::cos(lean), s = std::sin(lean);
    const auto leaning = [c, s](Vector v) {
      return Vector{v.x * c - v.y * s, v.x * s + v.y * c, v.z};
    };
    const Vector neck{0, -1.6f, -0.2f};
    for (Triangle& t : head.triangles) {
      for (Vector& corner : t.corner) corner = leaning(corner - neck) + neck;
      for (Vector& normal : t.normal) normal = leaning(normal);
    }
    Model whole;
    whole.join(head, {}, pose_.turn);
    whole.join(m, {}, pose_.shoulders);
    return whole;
  }

 private:
  bool has(const char* part) const {
    return std::find(parts_.begin(), parts_.end(), part) != parts_.end();
  }

  // Of a colour that suits the hair.
  Material furOf(Colour colour) const {
    const Colour fur = mix(c.hair, colour, 0.65);
    Material m = pattern(Pattern::Leaves, shade(fur, -0.35), fur, shade(fur, 0.18), 0.16f);
    m.shine = 0.05f, m.wear = 0;
    return m;
  }

  // Cheeks, nose and ears are redder than the rest.
  void addSkin() {
    const auto reddened = [this](Vector point) {
      const Vector p = folded(point);
      const auto spot = [p](Vector middle, float reach) {
        return std::max(0.f, 1 - length(p - middle) / reach);
      };
      return std::min(1.f, 1.1f * spot({0.5f, -0.32f, 0.7f}, 0.45f) +
                               0.9f * spot({0, -0.3f, 1.05f}, 0.3f) +
                               spot({0.95f, -0.05f, -0.1f}, 0.4f));
    };
    constexpr int steps = 12;
    Model skin;
    for (int i = 0; i <= steps; ++i) {
      Material tone = cloth(mix(c.skin, {206, 92, 68}, 0.34 * i / steps), 0.16f);
      tone.glow = 0.05f;  // light passes through it
      skin.use(tone);
    }
    skin.sculpt({-1.1f, -2.4f, -1.3f}, {1.1f, 1.4f, 1.3f}, 0.03f, face_);
    for (Triangle& t : skin.triangles) {
      const Vector middle = (t.corner[0] + t.corner[1] + t.corner[2]) * (1 / 3.f);
      t.material = int(std::lround(steps * reddened(middle)));
    }
    m.join(skin, {});
  }

  void addEyes() {
    constexpr float size = 0.2f;
    constexpr Colour irises[] = {{84, 60, 38}, {66, 96, 112}, {78, 98, 66}, {96, 72, 40}};
    Material skin = cloth(mix(c.skin, {170, 92, 66}, 0.15), 0.1f);
    skin.glow = 0.05f;
    // From the inner corner over the middle to the outer one.
    const auto upper = [this](float along) {
      return 0.088f - 0.05f * mood_.lids - 0.07f * along * along;
    };
    const auto lower = [this](float along) {
      return -0.088f + 0.045f * std::max(0.f, mood_.mouth) + 0.05f * along * along;
    };
    for (const float side : {-1.f, 1.f}) {
      if (side < 0 && has("eyepatch")) continue;
      const Vector eye{side * 0.34f, 0.02f, 0.65f};
      m.use(cloth({214, 206, 194}, 0.5f));
      m.ball(eye, {size, size, size}, 28);
      const Vector look = unit({0.08f, -0.03f, 1});
      m.use(cloth(irises[int(c.hair.red + c.skin.green) % 4], 0.7f));
      m.ball(eye + look * 0.1f, {0.126f, 0.126f, 0.126f}, 24);
      m.use(cloth({10, 9, 9}, 1));
      m.ball(eye + look * 0.178f, {0.062f, 0.062f, 0.062f}, 18);
      m.use(lamp({255, 250, 235}, 1.5f));
      m.ball(eye + look * 0.222f + Vector{-0.042f, 0.045f, 0}, {0.02f, 0.02f, 0.02f}, 10);
      // Lids around the eye, open towards the front.
      m.use(skin);
      m.sculpt(eye - Vector{0.32f, 0.32f, 0.32f}, eye + Vector{0.32f, 0.32f, 0.32f}, 0.013f,
               [&](Vector p) {
                 const Vector q = p - eye;
                 const float along = std::fabs(q.x) / size;
                 const float open = std::max(q.y - upper(along), lower(along) - q.y);
                 return cut(length(q) - size - 0.028f, std::max(open, 0.02f - q.z), 0.015f);
               });
      m.use(cloth(face_.isWoman ? Colour{24, 16, 14} : shade(c.hair, -0.5), 0.1f));
      const float lash = face_.isWoman ? 0.024f : 0.013f;
      Vector last;
      for (int i = 0; i <= 12; ++i) {
        const float along = i / 6.f - 1, x = along * 0.19f, y = upper(std::fabs(along)) + 0.004f;
        const Vector p =
            eye + Vector{x, y, std::sqrt(std::max(0.f, size * size * 1.31f - x * x - y * y))};
        if (i) m.tube(last, p, lash, 8);
        last = p;
      }
      if (face_.isWoman)  // the last lashes stand out
        m.tube(last, last + Vector{side * 0.05f, 0.035f, -0.02f}, 0.014f, 6);
    }
  }

  // What is painted on the face follows its surface: only x and y tell where it is.
  template <class Shape>
  void paint(const Material& material, float above, const Shape& shape) {
    m.use(material);
    m.sculpt({-0.75f, -0.95f, 0.3f}, {0.75f, 0.55f, 1.25f}, 0.014f, [&](Vector point) {
      const float near = face_(point) - above;
      return near > 0.1f ? near : std::max(shape(flat(point)), near);
    });
  }

  void addMouth() {
    const Material dark = cloth(mix(c.skin, {70, 22, 18}, 0.8), 0.1f);
    const Material lips =
        cloth(face_.isWoman ? mix(c.skin, {176, 44, 48}, 0.66) : mix(c.skin, {168, 88, 70}, 0.5),
              face_.isWoman ? 0.4f : 0.15f);
    const float full = face_.isWoman ? 0.056f : 0.03f, wide = face_.isWoman ? 0.22f : 0.27f;
    const auto between = [](Vector p, float low, float high) {
      return std::max(p.y - high, low - p.y);
    };
    if (mood_.mouth > 0.8f) {  // a smile shows teeth
      const auto smile = [&](Vector p, float more) {
        const float t = p.x / (wide + 0.03f);
        return between(p, -0.72f + 0.19f * t * t, -0.6f + 0.07f * t * t) - more;
      };
      paint(lips, 0.012f, [&](Vector p) { return smile(p, face_.isWoman ? 0.034f : 0.016f); });
      paint(dark, 0.018f, [&](Vector p) { return smile(p, 0); });
      paint(cloth({232, 226, 212}, 0.4f), 0.026f,
            [&](Vector p) { return std::max(smile(p, -0.008f), -0.668f + 0.1f * p.x - p.y); });
      return;
    }
    // Where the lips meet, from the middle to the corner.
    const auto line = [&](float t) {
      return -0.634f + (0.08f * t * t - 0.03f * (1 - t * t)) * mood_.mouth;
    };
    paint(lips, 0.012f, [&](Vector p) {
      const float t = p.x / wide, swell = full * std::max(0.f, 1 - t * t);
      return std::max(between(p, line(t) - 1.25f * swell, line(t) + swell * (0.7f + 0.6f * t)),
                      p.x - wide);
    });
    paint(dark, 0.02f, [&](Vector p) {
      const float t = p.x / wide;
      return std::max(std::fabs(p.y - line(t)) - 0.012f, p.x - wide * 1.08f);
    });
  }

  void addFace() {
    addSkin();
    addEyes();
    const float thick = face_.isWoman ? 0.026f : 0.046f * std::max(1.f, face_.brow);
    paint(cloth(shade(c.hair, -0.25), 0.05f), 0.03f, [&](Vector p) {  // eyebrows
      const float in = 0.28f + 0.07f * mood_.brow, top = 0.36f + 0.03f * mood_.brow;
      return join(rod(p, {0.16f, in, 0}, {0.4f, top, 0}, thick, thick),
                  rod(p, {0.4f, top, 0}, {0.64f, 0.25f, 0}, thick, 0.012f), 0.08f);
    });
    addMouth();
  }

  // Where the face's skin is, in front.
  Vector onFace(float x, float y, float above = 0) const {
    float z = 1.4f;
    while (z > 0 && face_({x, y, z}) > 0.02f) z -= 0.01f;
    return {x, y, z + above};
  }

  void ring(Vector middle, float radius, float thick) {
    for (int i = 0; i < 20; ++i) {
      const auto at = [&](int k) {
        return middle + Vector{std::cos(k * 0.31416f), std::sin(k * 0.31416f), 0} * radius;
      };
      m.tube(at(i), at(i + 1), thick, 6);
    }
  }

  // What one remembers somebody by.
  void addBelongings() {
    if (has("glasses")) {
      m.use(metal({196, 160, 92}, 0.8f));
      for (const float side : {-1.f, 1.f}) {
        ring({side * 0.34f, 0.01f, 1.02f}, 0.23f, 0.02f);
        m.tube({side * 0.56f, 0.05f, 1}, {side * 0.92f, 0.1f, 0.1f}, 0.02f, 6);
      }
      m.tube({-0.12f, 0.05f, 1.04f}, {0.12f, 0.05f, 1.04f}, 0.02f, 6);
    }
    if (has("eyepatch")) {
      m.use(cloth({22, 20, 20}, 0.1f));
      m.sculpt({-0.7f, -0.35f, 0.3f}, {0, 0.4f, 1.3f}, 0.02f, [&](Vector p) {
        const float patch = length({(p.x + 0.34f) / 0.25f, (p.y - 0.02f) / 0.23f, 0}) - 1;
        return std::max(patch * 0.2f,
                        join(face_(p), ball(p, {-0.35f, 0.02f, 0.68f}, 0.2f), 0.3f) - 0.03f);
      });
      m.sculpt({-1.1f, -0.2f, -0.4f}, {1.1f, 0.85f, 1.2f}, 0.025f, [&](Vector p) {
        return std::max(std::fabs(p.y - 0.14f - 0.42f * (p.x + 0.34f)) - 0.022f, face_(p) - 0.025f);
      });
    }
    if (has("scar")) {
      m.use(cloth(mix(c.skin, {150, 40, 34}, 0.55), 0.3f));
      for (int i = 0; i < 6; ++i)
        m.tube(onFace(0.42f + 0.035f * i, -0.16f - 0.07f * i),
               onFace(0.455f + 0.035f * i, -0.23f - 0.07f * i), 0.022f, 6);
    }
    if (has("pipe")) {
      const Vector mouth = onFace(0.2f, -0.64f);
      m.use(cloth({26, 22, 20}, 0.7f));
      m.tube(mouth, mouth + Vector{0.26f, -0.14f, 0.4f}, 0.035f, 8);
      m.use(cloth({112, 58, 30}, 0.6f));
      m.lathe(mouth + Vector{0.28f, -0.26f, 0.44f}, {0, 1, 0},
              {{0, 0},
               {0.1f, 0.02f},
               {0.13f, 0.14f},
               {0.12f, 0.32f},
               {0.08f, 0.32f},
               {0.08f, 0.24f},
               {0, 0.24f}},
              16);
      m.use(lamp({255, 120, 50}, 1.2f));
      m.lathe(mouth + Vector{0.28f, -0.02f, 0.44f}, {0, 1, 0}, {{0.08f, 0}, {0, 0.03f}}, 12);
    }
    if (has("headset")) {
      m.use(cloth({30, 30, 32}, 0.5f));
      for (int i = 0; i < 14; ++i) {
        const auto at = [](int k) {
          const float a = k * 0.2244f;
          return Vector{std::cos(a) * 1.08f, 0.1f + std::sin(a) * 1.42f, -0.1f};
        };
        m.tube(at(i), at(i + 1), 0.06f, 8);
      }
      for (const float side : {-1.f, 1.f}) {
        m.use(cloth({36, 34, 34}, 0.4f));
        m.ball({side * 0.98f, 0, -0.05f}, {0.17f, 0.34f, 0.34f}, 20);
        m.use(metal({170, 150, 100}, 0.7f));
        m.ball({side * 1.1f, 0, -0.05f}, {0.09f, 0.2f, 0.2f}, 16);
      }
    }
    if (has("bandage")) {
      m.use(cloth({226, 218, 200}, 0.05f));
      m.sculpt({-1.2f, 0.1f, -1.4f}, {1.2f, 1.2f, 1.3f}, 0.03f, [&](Vector p) {
        const float band = std::fabs(p.y - 0.62f - 0.22f * p.x) - 0.17f;
        return std::max(band, face_.skull(p) - 0.19f - 0.012f * std::sin(p.y * 40));
      });
    }
  }

  void addHair() {
    m.use(cloth(c.hair, 0.25f));
    const bool isLong = has("long_hair"), isShort = has("short_hair");
    if (isLong || isShort || has("sideburns"))
      m.sculpt({-1.25f, -1.2f, -1.5f}, {1.25f, 1.7f, 1.2f}, 0.035f, [&](Vector point) {
        const Vector p = folded(point);
        // Combed back from a parting, fuller above the forehead.
        const Vector comb{point.x * 9 + 1.2f * std::sin(point.z * 3), point.y * 1.6f,
                          point.z * 1.6f};
        const float strands =
            0.05f * noise(comb) + 0.012f * noise(comb * 3.1f) - 0.03f +
            (isShort ? 0.11f * smooth(-0.2f, 0.7f, point.z) * smooth(0.7f, 1.2f, point.y) *
                           smooth(-0.42f, -0.3f, point.x)
                     : 0);
        // Below the cap's slanting rim it sinks into the skull, or strands would lie on the brow.
        const float rim = 0.96f * point.y + 0.28f * point.x - 0.6f;
        const float covered = has("side_cap") ? smooth(-0.12f, 0.04f, rim) : 0;
        const float cap = face_.skull(p) - (isShort ? 0.14f : 0.09f) + 0.24f * covered - strands;
        // Free of hair: the face, below a line that falls from the forehead to the ears.
        const float line = 0.72f - 0.5f * p.x * p.x - (isShort ? 0.05f : 0) -
                           (isShort ? 0.16f * noise({point.x * 5, 3, 1}) - 0.08f : 0);
        const float face = std::max(p.y - line, 0.22f - p.z + (p.x > 0.78f ? 0.1f : 0));
        const float nape = std::max(p.y + (isLong ? 0.75f : 0.45f), -10.f);
        return std::max({cap, -std::max(face, -10.f), -nape});
      });
    if (has("long_hair_back"))
      m.sculpt({-1.5f, -3, -1.6f}, {1.5f, 1.2f, 0.6f}, 0.045f, [&](Vector point) {
        const Vector p = folded(point);
        const float strands = 0.035f * std::sin(point.x * 18 + 2 * std::sin(point.y * 3));
        return join(ball(p, {0.55f, -0.6f, -0.5f}, {0.5f, 1.5f, 0.62f}),
                    ball(p, {0.62f, -1.7f, -0.35f}, {0.42f, 0.9f, 0.5f}), 0.3f) -
               strands;
      });
    if (has("bun_back"))
      m.sculpt({-0.3f, -1.1f, -1.7f}, {1.1f, 0.3f, -0.2f}, 0.03f, [&](Vector p) {
        const Vector middle{0.42f, -0.42f, -0.92f}, q = p - middle;
        const float strands = 0.016f * std::sin(std::atan2(q.y, q.x) * 3 + length(q) * 34);
        return join(ball(p, middle, {0.36f, 0.34f, 0.34f}), face_.skull(p) - 0.06f, 0.25f) -
               strands;
      });
    if (has("moustache"))
      m.sculpt({-0.5f, -0.75f, 0.5f}, {0.5f, -0.3f, 1.3f}, 0.018f, [&](Vector point) {
        const Vector p = flat(point);
        const float shape =
            join(rod(p, {0.05f, -0.5f, 0}, {0.22f, -0.53f, 0}, 0.07f, 0.06f),
                 rod(p, {0.22f, -0.53f, 0}, {0.37f, -0.6f, 0}, 0.06f, 0.015f), 0.04f);
        const float strands = 0.008f * std::sin(p.x * 60 + p.y * 25);
        return cut(std::max(shape, face_(point) - 0.075f - strands), p.x - 0.008f, 0.03f);
      });
    if (has("beard"))
      m.sculpt({-1, -1.5f, -0.3f}, {1, -0.1f, 1.3f}, 0.028f, [&](Vector point) {
        const Vector p = folded(point);
        const Vector strands{point.x * 26, point.y * 6, point.z * 26};
        const float body = face_.skull(p) - 0.14f - 0.05f * noise(strands) -
                           0.03f * noise(strands * 2.1f + Vector{3, 5, 1});
        const float full = join(body, ball(p, {0, -1.02f, 0.52f}, {0.36f, 0.34f, 0.32f}), 0.2f);
        const float top = p.y + 0.52f - 0.55f * std::max(0.f, p.x - 0.42f);
        const float lips = ball(p, {0, -0.63f, 0.95f}, {0.24f, 0.085f, 0.3f});
        return std::max({full, top, -0.1f - p.z, -lips});
      });
  }

  void addStar(Vector middle, float size) {
    m.use(metal({226, 178, 84}, 0.8f));
    for (int i = 0; i < 10; ++i) {
      const auto corner = [&](int k) {
        const float a = k * 0.62832f, r = k % 2 ? size * 0.42f : size;
        return middle + Vector{std::sin(a) * r, std::cos(a) * r, 0};
      };
      m.triangle(middle + Vector{0, 0, size * 0.35f}, corner(i + 1), corner(i));
    }
  }

  void addHat() {
    if (has("peaked_cap")) {
      m.use(cloth(c.coat));
      m.sculpt({-1.6f, 0.5f, -1.8f}, {1.6f, 2.2f, 1.7f}, 0.03f, [](Vector p) {
        const Vector q{p.x, p.y - 0.14f * p.z, p.z};  // higher in front
        const float plate = ball(q, {0, 1.42f, -0.05f}, {1.42f, 0.3f, 1.4f});
        return join(plate, ball(q, {0, 1.05f, -0.05f}, {1.04f, 0.45f, 1.14f}), 0.22f);
      });
      m.use(cloth(c.trim));
      m.sculpt({-1.3f, 0.4f, -1.5f}, {1.3f, 1.3f, 1.4f}, 0.024f, [](Vector p) {
        const float ring = length({p.x / 0.99f, 0, (p.z + 0.05f) / 1.1f}) - 1;
        return std::max(ring, std::fabs(p.y - 0.84f - 0.14f * p.z) - 0.15f);
      });
      m.use(cloth({18, 18, 20}, 0.9f));  // peak
      m.sculpt({-1.2f, 0, 0.2f}, {1.2f, 1, 1.9f}, 0.017f, [](Vector p) {
        const float arc = length({p.x / 0.98f, 0, (p.z - 0.12f) / 1.42f}) - 1;
        const float drop = 0.86f - 0.42f * (p.z - 0.6f) - 0.32f * p.x * p.x;
        return std::max({arc, std::fabs(p.y - drop) - 0.035f, 0.2f - p.z,
                         1 - length({p.x / 0.9f, 0, (p.z + 0.05f) / 1.02f})});
      });
      m.use(metal({214, 164, 76}, 0.7f));
      for (int i = -6; i < 6; ++i) {
        const auto at = [](int k) {
          const float a = k * 0.2f;
          return Vector{std::sin(a) * 1.02f, 0.72f + 0.13f * std::cos(a),
                        std::cos(a) * 1.13f - 0.05f};
        };
        m.tube(at(i), at(i + 1), 0.035f, 8);
      }
      addStar({0, 1.3f, 1.3f}, 0.2f);
    } else if (has("side_cap")) {
      // Two folds that meet in a ridge from front to back, worn over one ear.
      const auto shell = [](Vector p, float size) {
        const float x = std::fabs(p.x) / (0.93f * size), y = std::max(0.f, p.y - 0.42f) / 1.16f,
                    z = std::fabs(p.z + 0.1f) / (1.06f * size),
                    across = std::pow(std::pow(x, 1.5f) + std::pow(y, 1.5f), 4 / 1.5f);
        return 0.8f * (std::pow(across + z * z * z * z, 0.25f) - 1);
      };
      const auto rim = [](Vector p) { return p.y - 0.98f - 0.16f * std::fabs(p.z); };
      m.place({-0.14f, 0.03f, 0}, 0, 1, -16);
      m.use(cloth(c.coat));
      m.sculpt({-1.3f, 0.3f, -1.6f}, {1.3f, 2, 1.6f}, 0.022f, [&](Vector p) {
        return std::max(std::min(shell(p, 1), std::max(shell(p, 1.05f), rim(p))), 0.6f - p.y);
      });
      m.use(cloth(c.trim));
      m.sculpt({-1.2f, 0.7f, -1.5f}, {1.2f, 1.6f, 1.5f}, 0.02f, [&](Vector p) {
        return std::max(std::fabs(shell(p, 1.05f)), std::fabs(rim(p))) - 0.025f;
      });
      addStar({0, 0.9f, 1.06f}, 0.14f);
      m.place({});
    } else if (has("beret")) {
      m.use(cloth(c.trim));
      m.sculpt({-1.8f, 0.3f, -1.7f}, {1.5f, 2, 1.5f}, 0.035f, [](Vector p) {
        const Vector q{p.x, p.y + 0.22f * p.x, p.z};
        const float top = ball(q, {-0.18f, 1.08f, -0.1f}, {1.24f, 0.38f, 1.2f});
        return join(top, std::max(ball(q, {0, 0.6f, -0.08f}, {0.95f, 0.9f, 1.1f}), 0.6f - q.y),
                    0.14f);
      });
      m.use(cloth({30, 26, 24}, 0.3f));
      m.sculpt({-1.2f, 0.2f, -1.5f}, {1.2f, 1.1f, 1.4f}, 0.025f, [](Vector p) {
        const float ring = length({p.x / 0.97f, 0, (p.z + 0.08f) / 1.12f}) - 1;
        return std::max(ring, std::fabs(p.y + 0.22f * p.x - 0.62f) - 0.05f);
      });
      addStar({0.42f, 0.82f, 1.02f}, 0.15f);
    } else if (has("fur_hat")) {
      m.use(cloth(c.coat));
      m.sculpt({-1.3f, 0.4f, -1.5f}, {1.3f, 2.2f, 1.4f}, 0.035f, [](Vector p) {
        return std::max(ball(p, {0, 0.85f, -0.12f}, {1.02f, 1.04f, 1.1f}), 0.6f - p.y);
      });
      // The flaps are turned up: one stands over the forehead, two lie against the sides.
      m.use(furOf({112, 96, 80}));
      m.sculpt({-1.7f, 0.1f, -1.8f}, {1.7f, 2, 1.7f}, 0.03f, [](Vector point) {
        const Vector p = folded(point);
        const float round = length({p.x / 1.04f, 0, (p.z + 0.1f) / 1.16f}) - 1;
        const float brow = std::max(std::fabs(round - 0.06f) - 0.1f,
                                    length({p.x / 0.74f, (p.y - 1.02f) / 0.46f, 0}) * 0.4f - 0.4f);
        const float flap = ball(p, {0.99f, 0.86f, -0.14f}, {0.19f, 0.5f, 0.86f});
        const float nape = std::max(std::fabs(round - 0.04f) - 0.12f,
                                    std::max(std::fabs(p.y - 0.78f) - 0.34f, p.z + 0.3f));
        const float all = join(join(p.z > 0 ? brow : 1.f, flap, 0.12f), nape, 0.14f);
        const Vector strands{point.x * 9, point.y * 3.5f, point.z * 9};
        return all - 0.05f * noise(strands) - 0.03f * noise(strands * 2.3f);
      });
      addStar({0, 1.06f, 1.3f}, 0.18f);
    } else if (has("helmet")) {  // of a tank crew: padded leather with goggles
      m.use(cloth({52, 38, 30}, 0.3f));
      m.sculpt({-1.4f, -1, -1.5f}, {1.4f, 1.9f, 1.3f}, 0.03f, [&](Vector point) {
        const Vector p = folded(point);
        float d = face_.skull(p) - 0.15f;
        const float rib = 0.05f * std::pow(std::fabs(std::cos(point.x * 5.2f)), 6.f);
        d -= p.y > 0.5f ? rib : 0;
        const float face = std::max({p.y - 0.6f, 0.12f - p.z + 0.2f * p.y});
        d = cut(std::max(d, -p.y - 0.72f), face, 0.04f);
        return join(d, ball(p, {0.98f, -0.05f, -0.02f}, {0.2f, 0.36f, 0.32f}), 0.06f);
      });
      for (const float side : {-1.f, 1.f}) {
        const Vector at{side * 0.38f, 0.86f, 0.98f}, out = unit({side * 0.28f, 0.35f, 1});
        m.use(metal({168, 140, 86}, 0.7f));
        m.lathe(at, out, {{0.31f, -0.05f}, {0.32f, 0.08f}, {0.25f, 0.1f}}, 28);
        m.use(cloth({70, 118, 128}, 1));
        m.lathe(at, out, {{0.26f, 0.06f}, {0.14f, 0.1f}, {0, 0.11f}}, 28);
      }
      m.use(cloth({30, 26, 24}, 0.3f));
      m.tube({-0.12f, 0.86f, 1.08f}, {0.12f, 0.86f, 1.08f}, 0.05f, 8);
    }
  }

  void addCoat() {
    m.place({0, 0.62f, 0});
    const auto chest = [](Vector point) {
      const Vector p = folded(point);
      float d = rod(p, {0, -2.62f, -0.25f}, {1.3f, -2.84f, -0.3f}, 0.44f, 0.48f);
      d = join(d, ball(p, {0, -4.3f, -0.3f}, {1.42f, 2.4f, 0.98f}), 0.5f);
      // The sleeve meets the chest in a fold that opens below the armpit.
      const float sleeve =
          join(rod(p, {1.5f, -2.98f, -0.3f}, {1.84f, -4.5f, -0.32f}, 0.44f, 0.4f),
               rod(p, {1.84f, -4.5f, -0.32f}, {1.84f, -6.2f, -0.05f}, 0.4f, 0.38f), 0.12f);
      d = join(d, sleeve, 0.2f * smooth(-3.9f, -3.1f, p.y) + 0.01f);
      return d;
    };
    // The opening at the throat narrows down to the first button.
    const bool isTunic = coat_ == Coat::Tunic, isWide = coat_ == Coat::Greatcoat,
               isLeather = coat_ == Coat::Leather, isKnit = coat_ == Coat::Sweater;
    const auto opening = [isTunic](Vector p) {
      if (isTunic) return 10.f;
      return std::max(p.x - 0.1f - 0.4f * smooth(-4.2f, -2.3f, p.y), -4.05f - p.y);
    };
    const Colour wools[] = {{196, 186, 158}, {62, 70, 78}, {96, 92, 76}};
    m.use(isKnit ? cloth(wools[c.hair.red % 3], 0.02f) : cloth({222, 214, 190}, 0.1f));
    if (!isTunic)
      m.sculpt({-0.8f, -4.4f, -0.6f}, {0.8f, -2, 1.2f}, 0.026f, [&](Vector p) {
        return std::max(chest(p) + 0.03f - (isKnit ? 0.014f * std::sin(p.x * 48) : 0),
                        opening(folded(p)) - 0.1f);
      });
    const float neck = has("woman") ? 0.46f : 0.6f;
    m.sculpt({-0.95f, -2.7f, -1.1f}, {0.95f, -1.5f, 0.95f}, 0.017f, [&](Vector point) {
      const Vector p = folded(point);
      const float round = rod(p, {0, -1.6f, -0.16f}, {0, -2.4f, -0.2f}, neck);
      if (isKnit) {  // rolled down once, and ribbed
        const float turn = std::atan2(point.x, point.z + 0.2f);
        return std::hypot(round, (p.y + 2.12f + 0.2f * p.z) * 0.6f) - 0.13f -
               0.012f * std::sin(turn * 44);
      }
      const float collar =
          std::max(std::fabs(round) - 0.05f,
                   std::max(p.y + (isTunic ? 2.06f : 1.95f) + 0.25f * p.z, -2.5f - p.y));
      const float gap = std::max(p.x - 0.06f - 0.8f * (p.y + 2.4f), -p.z);  // open in front
      return isTunic ? collar : cut(collar, gap, 0.03f);
    });
    const auto knot = [](Vector p) {  // narrower below
      const float y = p.y + 2.3f, wide = 0.12f + 0.3f * y;
      const auto fourth = [](float v) { return v * v * v * v; };
      return 0.1f * (std::sqrt(std::sqrt(fourth(p.x / std::max(0.05f, wide)) + fourth(y / 0.15f) +
                                         fourth((p.z - 0.4f) / 0.12f))) -
                     1);
    };
    if (coat_ == Coat::Service || isWide) {
      m.use(cloth({30, 28, 26}, 0.05f));
      m.sculpt({-0.4f, -4.4f, -0.2f}, {0.4f, -1.9f, 1.3f}, 0.025f, [&](Vector point) {
        const Vector p = folded(point);
        const float strip =
            std::max(chest(point) - 0.05f, p.x - 0.09f - 0.05f * smooth(-2.4f, -4, p.y));
        return std::min(std::max(strip, p.y + 2.2f), knot(p));
      });
    }
    Material wool =
        isLeather ? cloth(mix(c.coat, {74, 44, 28}, 0.75), 0.42f) : cloth(c.coat, 0.06f);
    wool.wear = isLeather ? 0.8f : 0.35f;
    m.use(wool);
    m.sculpt({-2.7f, -5.6f, -1.3f}, {2.7f, -1.8f, 1.2f}, 0.024f, [&](Vector point) {
      const Vector p = folded(point);
      const float fold =
          0.022f * std::sin(point.y * 2.4f + point.x * 3.1f + 2 * std::sin(point.x * 1.7f));
      float d = cut(chest(point) - 0.05f - fold, opening(p), 0.05f);
      // Lapels lie on the chest; their edge is a step.
      const float edge = 0.36f + (isWide ? 0.78f : 0.52f) * smooth(-4.1f, -2.9f, p.y) -
                         (p.y > -2.95f ? (p.y + 2.95f) * 0.9f : 0);
      const float lapel = std::max({chest(point) - 0.11f, p.x - edge, -opening(p), -4.05f - p.y,
                                    -std::fabs(p.y + 2.85f - 0.25f * (p.x - 0.5f)) + 0.025f});
      d = std::min(d, p.z > 0 && !isTunic ? lapel : 10.f);
      const float collar =
          std::max({std::fabs(rod(p, {0, -1.7f, -0.24f}, {0, -2.8f, -0.1f}, 0.66f, 0.82f)) - 0.06f,
                    p.y + (isTunic ? 1.96f : 2.05f) + (isTunic ? 0.25f : 0.4f) * p.z,
                    isTunic ? -10.f : -opening(p) - 0.1f, (isTunic ? -2.56f : -3) - p.y});
      return join(d, collar, 0.04f);
    });
    if (has("scarf") || has("fur_collar")) {
      const bool isFur = has("fur_collar");
      m.use(isFur ? furOf({96, 80, 64}) : cloth(c.trim, 0.05f));
      m.sculpt({-1.6f, -3.4f, -1.6f}, {1.6f, -1.5f, 1.4f}, 0.035f, [&](Vector p) {
        const float across =
            length({p.x / (isFur ? 1.02f : 0.8f), 0, (p.z + 0.14f) / (isFur ? 0.86f : 0.78f)});
        const float high = p.y + (isFur ? 2.36f : 2.22f) + 0.3f * p.z;
        const float roll = std::hypot((across - 1) * 0.8f, high * 0.9f) - (isFur ? 0.24f : 0.2f);
        return roll - (isFur ? 0.06f * noise(p * 9) + 0.04f * noise(p * 19)
                             : 0.025f * std::sin(p.y * 16 + p.x * 5));
      });
    }
    const auto onChest = [&](float x, float y) {  // the place in front there
      float z = 1.5f;
      while (z > -1 && chest({x, y, z}) > 0.07f) z -= 0.02f;
      return Vector{x, y, z};
    };
    const Material brass = metal({214, 164, 76}, 0.7f);
    if (isTunic || isLeather || isKnit || coat_ == Coat::Battledress) {  // closed in the middle
      m.use(cloth({18, 16, 14}, 0.1f));
      for (float y = isTunic ? -2.6f : -4.05f; y > -5.5f; y -= 0.1f)
        m.tube(onChest(0.09f, y), onChest(0.09f, y - 0.1f), 0.014f, 6);
      m.use(isLeather ? metal({170, 172, 170}, 0.8f) : brass);
      for (float y = isTunic ? -2.75f : -4.2f; y > -5.5f; y -= isLeather ? 0.07f : 0.48f)
        m.ball(onChest(0, y),
               isLeather ? Vector{0.05f, 0.022f, 0.03f} : Vector{0.08f, 0.08f, 0.05f}, 12);
    }
    const bool hasPockets = coat_ == Coat::Service || isTunic || coat_ == Coat::Battledress;
    for (const float side : {-1.f, 1.f}) {
      if (hasPockets) {
        m.use(wool);
        m.sculpt({side > 0 ? 0.5f : -1.5f, -5, 0}, {side > 0 ? 1.5f : -0.5f, -3.7f, 1.3f}, 0.024f,
                 [&](Vector p) {
                   const float x = std::fabs(std::fabs(p.x) - 1), y = p.y;
                   return std::min(
                       std::max({chest(p) - 0.1f, x - 0.31f, std::fabs(y + 4.42f) - 0.4f}),
                       std::max({chest(p) - 0.14f, x - 0.34f,
                                 std::fabs(y + 4.06f) - 0.14f - 0.3f * std::max(0.f, 0.2f - x)}));
                 });
        m.use(brass);
        m.ball(onChest(side, -4.2f) + Vector{0, 0, 0.07f}, {0.055f, 0.055f, 0.04f}, 12);
      }
      m.use(brass);
      if (coat_ == Coat::Service || isWide)
        for (const float y : {-4.2f, -4.85f})
          m.ball(onChest(side * (isWide ? 0.72f : 0.5f), y), {0.09f, 0.09f, 0.05f}, 14);
      if (isLeather || isKnit) continue;  // no badges on it
      m.use(cloth(c.trim));               // collar patches
      m.sculpt({side > 0 ? 0.2f : -0.9f, -3, -0.2f}, {side > 0 ? 0.9f : -0.2f, -2.2f, 1}, 0.02f,
               [&](Vector p) {
                 const float x = std::fabs(p.x) - 0.53f, y = p.y + 2.62f;
                 return std::max(
                     {chest(p) - 0.2f, std::fabs(x + 0.3f * y) - 0.1f, std::fabs(y) - 0.17f, -p.z});
               });
      m.use(metal({206, 160, 80}, 0.45f));  // shoulder boards
      m.sculpt({side > 0 ? 0.8f : -2.1f, -2.9f, -0.9f}, {side > 0 ? 2.1f : -0.8f, -2, 0.6f}, 0.03f,
               [&](Vector p) {
                 const float x = std::fabs(p.x);
                 return std::max({chest(p) - 0.11f, std::fabs(x - 1.3f) - 0.36f,
                                  std::fabs(p.z + 0.2f) - 0.19f, -2.9f - p.y});
               });
    }
    if (!has("woman") && hasPockets) {  // ribbons
      const Colour ribbons[] = {{168, 40, 32}, {60, 92, 130}, {196, 160, 70}, {70, 104, 66}};
      for (int i = 0; i < 4; ++i) {
        m.use(cloth(ribbons[i]));
        m.box(onChest(0.98f + (i % 2) * 0.26f, -3.72f - (i / 2) * 0.13f), {0.24f, 0.11f, 0.08f});
      }
    }
  }

  const std::vector<std::string>& parts_;
  Mood mood_;
  Pose pose_;
  Coat coat_ = Coat::Service;
  PersonColours c;
  Face face_;
  Model m;
};

}  // namespace

Model person(const std::vector<std::string>& parts, const PersonColours& colours) {
  return Person(parts, colours).build();
}
