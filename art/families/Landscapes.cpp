// Places of the war, each from a line of art/places.txt: battle fields, stages, chapter maps,
// backgrounds of screens.
#include <algorithm>
#include <cmath>
#include <map>
#include <sstream>

#include "model/Houses.h"
#include "model/Props.h"
#include "model/Scene.h"
#include "model/Vehicles.h"

namespace {

struct Land {
  Colour ground, second, third;
  float relief;  // height of the near ground in metres
  float hills;   // height of the horizon
  char tree;     // l leafy, f fir, s snowy fir, p palm, d dead
};

const std::map<std::string, Land> kLands = {
    {"plain", {{98, 100, 58}, {134, 118, 78}, {80, 86, 52}, 0.9f, 16, 'l'}},
    {"forest", {{72, 84, 46}, {108, 94, 62}, {54, 68, 38}, 1.2f, 30, 'f'}},
    {"desert", {{190, 156, 104}, {168, 132, 86}, {204, 174, 122}, 1.6f, 22, 'p'}},
    {"snow", {{206, 212, 220}, {176, 186, 198}, {150, 138, 122}, 1.2f, 26, 's'}},
    {"mud", {{104, 84, 58}, {82, 66, 48}, {120, 106, 72}, 1.4f, 12, 'd'}},
    {"beach", {{190, 168, 122}, {166, 146, 106}, {146, 132, 96}, 0.7f, 0, 'd'}},
    {"mountain", {{100, 102, 66}, {132, 122, 100}, {84, 88, 62}, 1.8f, 110, 'f'}},
    {"city", {{116, 118, 112}, {92, 96, 96}, {126, 120, 100}, 0.5f, 8, 'd'}},
    {"jungle", {{78, 96, 44}, {112, 96, 60}, {58, 78, 36}, 1, 44, 'p'}},
};

struct Hour {
  Vector sun, from, sky, top, horizon, glare;
  float clouds, exposure;
};

const std::map<std::string, Hour> kHours = {
    {"dawn",
     {{1.8f, 1.2f, 0.8f},
      {-0.85f, 0.42f, 0.1f},
      {0.38f, 0.4f, 0.52f},
      {0.2f, 0.34f, 0.56f},
      {0.98f, 0.66f, 0.44f},
      {1.5f, 0.8f, 0.36f},
      0.5f,
      1.05f}},
    {"day",
     {{1.6f, 1.42f, 1.12f},
      {-0.6f, 0.75f, 0.45f},
      {0.38f, 0.46f, 0.58f},
      {0.13f, 0.3f, 0.6f},
      {0.62f, 0.72f, 0.78f},
      {0.7f, 0.6f, 0.4f},
      0.55f,
      1.1f}},
    {"dusk",
     {{2.1f, 1.08f, 0.54f},
      {-0.85f, 0.34f, 0.06f},
      {0.42f, 0.4f, 0.54f},
      {0.14f, 0.17f, 0.34f},
      {1.05f, 0.48f, 0.22f},
      {1.8f, 0.7f, 0.22f},
      0.62f,
      1.02f}},
    {"night",
     {{0.32f, 0.42f, 0.62f},
      {-0.5f, 0.7f, -0.4f},
      {0.1f, 0.15f, 0.27f},
      {0.015f, 0.03f, 0.08f},
      {0.1f, 0.15f, 0.25f},
      {0.22f, 0.28f, 0.4f},
      0.45f,
      1.45f}},
    {"storm",
     {{0.85f, 0.84f, 0.78f},
      {-0.5f, 0.8f, 0.3f},
      {0.36f, 0.41f, 0.45f},
      {0.16f, 0.2f, 0.24f},
      {0.46f, 0.5f, 0.5f},
      {0.2f, 0.2f, 0.18f},
      0.95f,
      1.15f}},
    {"fire",
     {{1.6f, 0.8f, 0.42f},
      {-0.7f, 0.45f, 0.1f},
      {0.4f, 0.31f, 0.3f},
      {0.13f, 0.08f, 0.08f},
      {0.86f, 0.34f, 0.14f},
      {1.6f, 0.55f, 0.16f},
      0.85f,
      1.05f}},
};

class Landscape {
 public:
  // LAND HOUR things..., as "tanks:3" or "ruins"
  explicit Landscape(const Words& words)
      : land_(kLands.at(words.at(0))),
        hour_(kHours.at(words.at(1))),
        isBeach_(words[0] == "beach"),
        isCity_(words[0] == "city"),
        isNight_(words[1] == "night") {
    for (size_t i = 2; i < words.size(); ++i) {
      const size_t colon = words[i].find(':');
      things_[words[i].substr(0, colon)] =
          colon == words[i].npos ? 1 : std::stof(words[i].substr(colon + 1));
    }
    seed_ = int(count("seed"));
  }

  Scene build() {
    isField_ = count("field") > 0;
    for (int i = 0; isField_ && !count("whole") && i < 13; ++i)
      holes_.push_back(
          {66 * chance(i, 15) - 33, 44 * chance(i, 16) - 30, 0.9f + 1.5f * chance(i, 17)});
    if (count("map")) return buildMap();
    addGround();
    addGrass();
    addNature();
    addBuildings();
    addWar();
    Setting& s = scene_.setting;
    s.sun = hour_.sun;
    s.sunFrom = hour_.from;
    s.skyLight = hour_.sky;
    s.groundLight = light(land_.ground) * (hour_.sky.x * 1.25f);
    s.hasSky = true;
    s.sky = {hour_.top, hour_.horizon, hour_.glare, hour_.clouds};
    s.haze = hour_.horizon * (isNight_ ? 0.9f : 0.72f) + hour_.top * 0.15f;
    s.hazeFrom = isField_ ? 60 : 40;
    s.hazeTo = 420;
    s.exposure = hour_.exposure;
    s.isPainted = true;
    if (count("hero")) s.sunFrom = {-0.75f, 0.5f, 0.55f};  // on what comes towards us
    if (isField_) s.exposure *= 0.9f;                      // the tanks on it are brighter
    // The camera stands by the near end of the way and looks along it.
    scene_.camera = isField_ ? Camera{{0, 0, -6}, 90, 30, 62, 58}
                    : count("hero") || count("alone") || count("convoy")
                        ? Camera{{0, 5.4f, 0}, 90, -5, 30, 33}
                    : count("near") ? Camera{{0, 2.6f, 4}, 90, 6, 22, 19}
                                    : Camera{{0, 4.2f, 0}, 90, 5, 30, 36};
    return std::move(scene_);
  }

 private:
  float count(const std::string& thing) const {
    const auto found = things_.find(thing);
    return found == things_.end() ? 0 : found->second;
  }
  float chance(int a, int b = 0) const { return random(a + seed_ * 101, b); }

  // The ground: even along the middle, where one drives and fights.
  float height(float x, float z) const {
    const float away = smooth(6, 26, std::fabs(x) - (isField_ ? 14 : 0));
    float y = (clouds({x * 0.06f + seed_, 0, z * 0.06f}, 3) - 0.45f) * land_.relief * 3.4f *
              (0.25f + away);
    const float far = smooth(-70, -260, z);
    y += far * land_.hills * (clouds({x * 0.009f + seed_ * 3, 1, z * 0.005f}, 5) * 1.8f - 0.35f);
    if (isBeach_) y -= smooth(-14, -34, z) * 5;
    if (count("river")) y -= 3.4f * smooth(9, 5, std::fabs(z + 26 - std::sin(x * 0.05f) * 4));
    for (const Hole& hole : holes_) {
      const float d = std::hypot(x - hole.x, z - hole.z) / hole.radius;
      if (d < 1.7f)
        y += hole.radius * 0.27f * (d < 1 ? d * d * 1.5f - 1.1f : 0.4f * smooth(1.7f, 1, d));
    }
    return y;
  }
  Vector at(float x, float z) const { return {x, height(x, z), z}; }

  void addGround() {
    Material earth = pattern(Pattern::Ground, land_.ground, land_.second, land_.third, 7);
    earth.wear = 0;
    Material near = earth;
    if (isCity_) near.pattern = Pattern::Paving, near.size = 1.1f;
    m.use(near);
    m.field(-70, 70, -75, 32, isField_ ? 300 : 130,
            [this](float x, float z) { return height(x, z); });
    earth.size = 30;
    earth.isFitted = false;
    if (land_.hills > 60) {  // woods and rock
      earth.colour = light(mix(land_.third, {58, 72, 46}, 0.6));
      earth.second = light({104, 104, 94});
      earth.third = light({58, 74, 48});
    }
    m.use(earth);
    m.field(-420, 420, -460, -74, 110, [this](float x, float z) { return height(x, z); });
    if (isBeach_ || count("river")) {
      Material water = pattern(Pattern::Water, {66, 84, 84}, {120, 132, 126}, {}, 5);
      water.shine = 0.9f;
      water.wear = 0;
      water.isFitted = false;
      m.use(water);
      m.quad({-420, -1.3f, isBeach_ ? -10.f : -10.f}, {420, -1.3f, -10},
             {420, -1.3f, isBeach_ ? -460.f : -44.f}, {-420, -1.3f, isBeach_ ? -460.f : -44.f});
    }
    for (size_t i = 0; i < holes_.size(); ++i) {  // burnt earth in the shell holes
      const Hole hole = holes_[i];
      Material burnt = pattern(Pattern::Ground, shade(land_.second, -0.45),
                               shade(land_.second, -0.62), shade(land_.ground, -0.25), 3);
      burnt.wear = 0;
      m.use(burnt);
      constexpr int rings = 8, points = 26;
      const auto corner = [&](int ring, int point) {
        const float a = point * 6.2832f / points, out = hole.radius * 0.97f * ring / rings;
        const float edge = ring < rings ? 1 : 0.86f + 0.2f * random(point % points, int(i));
        return at(hole.x + std::cos(a) * out * edge, hole.z + std::sin(a) * out * edge) +
               Vector{0, 0.13f, 0};
      };
      for (int ring = 0; ring < rings; ++ring)
        for (int k = 0; k < points; ++k)
          m.quad(corner(ring, k), corner(ring, k + 1), corner(ring + 1, k + 1),
                 corner(ring + 1, k));
      for (int k = 0; k < 3; ++k) {
        const float a = 6.28f * chance(int(i), 18 + k);
        addRock(m,
                at(hole.x + std::cos(a) * hole.radius * 1.2f,
                   hole.z + std::sin(a) * hole.radius * 1.2f),
                0.35f + 0.3f * chance(int(i), 27 + k), k, shade(land_.second, -0.3));
      }
    }
    if (count("road")) {  // two ruts
      Material mud = pattern(Pattern::Ground, shade(land_.second, -0.25), shade(land_.second, -0.4),
                             land_.second, 3);
      mud.wear = 0;
      m.use(mud);
      for (const float side : {-1.f, 1.f})
        for (int i = 0; i < 50; ++i) {
          const auto edge = [&](int k, float off) {
            const float z = 30 - k * 2.f, x = side * 1.3f + roadAt(z) + off;
            return Vector{x, height(x, z) + 0.05f, z};
          };
          m.quad(edge(i, -0.6f), edge(i, 0.6f), edge(i + 1, 0.6f), edge(i + 1, -0.6f));
        }
    }
  }

  // Blades in tufts where the ground is green, fewer elsewhere, and pebbles.
  void addGrass() {
    const bool isGreen = !isCity_ && !isBeach_ && land_.ground.green > land_.ground.red;
    const Colour blade =
        isGreen ? shade(land_.third, -0.06) : mix(land_.ground, {112, 108, 62}, 0.6);
    Material grass[] = {paint(blade, 0), paint(shade(blade, 0.08), 0),
                        paint(mix(blade, {150, 136, 76}, 0.35), 0)};
    for (int kind = 0; kind < 3; ++kind) {
      grass[kind].wear = 0;
      m.use(grass[kind]);
      const int tufts = (isGreen ? 5200 : 420) / (kind == 2 ? 3 : 1);
      for (int i = 0; i < tufts; ++i) {
        const float away = chance(i, 91 + kind),
                    z = isField_ ? 22 - 62 * away : 27 - 60 * away * away,
                    x = (chance(i, 95 + kind) - 0.5f) * (isField_ ? 76 : 30 + 70 * away);
        if (isGreen && clouds({x / 7, height(x, z) / 7, z / 7}, 5) > 0.5f) continue;
        if (isOnRoad(x, z)) continue;
        const Vector foot = at(x, z);
        const float high = (isField_ ? 0.44f : 0.26f) * (0.6f + 0.7f * chance(i, 99));
        for (int k = 0; k < 6; ++k) {
          const float a = k * 1.05f + i;
          const Vector out{std::cos(a), 0, std::sin(a)}, side{-out.z * 0.035f, 0, out.x * 0.035f};
          const Vector from = foot + out * (high * 0.25f);
          m.triangle(from - side, from + side,
                     from + out * (high * 0.8f) + Vector{0, high * (0.7f + 0.3f * (k % 2)), 0},
                     {0, 0.8f, 0.6f});
        }
      }
    }
    for (int i = 0; i < (isCity_ ? 320 : 120); ++i) {
      const float away = chance(i, 85), z = 25 - 50 * away, x = (chance(i, 86) - 0.5f) * 60;
      if (!isOnRoad(x, z))
        addRock(m, at(x, z), 0.1f + 0.3f * chance(i, 87) * chance(i, 88), i % 7,
                shade(land_.second, -0.05));
    }
  }

  float roadAt(float z) const { return std::sin(z * 0.05f + seed_) * 5 * smooth(10, -60, z); }
  bool isOnRoad(float x, float z) const {
    return count("road") > 0 && std::fabs(x - roadAt(z)) < 2.1f;
  }

  // Country from high above, for the maps of the chapters.
  Scene buildMap() {
    const auto river = [&](float x) {
      return 16 * std::sin(x * 0.022f + seed_) + 8 * std::sin(x * 0.06f + seed_ * 2) +
             count("river") * 4 - 6;
    };
    const auto rise = [&](float x, float z) {
      const float hills =
          std::max(0.f, clouds({x * 0.018f + seed_ * 5, 0, z * 0.018f}, 5) - 0.44f) *
          (34 + land_.hills * 0.3f);
      const float bank = count("river") ? smooth(5, 17, std::fabs(z - river(x))) : 1;
      const float shore = isBeach_ ? smooth(-46, -26, z + 14 * noise({x * 0.05f, 0, 3})) : 1;
      return hills * bank * shore - (1 - bank * shore) * 2.6f;
    };
    Material earth = pattern(Pattern::Ground, land_.ground, land_.second, land_.third, 26);
    earth.wear = 0;
    m.use(earth);
    m.field(-130, 130, -110, 110, 190, rise);
    Material water = pattern(Pattern::Water, {60, 82, 84}, {84, 106, 106}, {}, 14);
    water.shine = 0.8f;
    water.wear = 0;
    m.use(water);
    m.quad({-130, -1, 110}, {130, -1, 110}, {130, -1, -110}, {-130, -1, -110});
    const auto stand = [&](float x, float z) { return Vector{x, rise(x, z) - 0.1f, z}; };
    for (int i = 0; i < 900; ++i) {
      const float x = 220 * chance(i, 1) - 110, z = 170 * chance(i, 2) - 85;
      if (clouds({x * 0.04f + seed_, 5, z * 0.04f}, 3) < 0.53f || rise(x, z) < -0.2f) continue;
      if (land_.tree == 'd' || land_.tree == 'l')
        addTree(m, stand(x, z), 2.6f + 1.6f * chance(i, 3), i);
      else
        addOneTree(stand(x, z), i, 0.4f);
    }
    // Something flat laid over the hills: its corners by two parameters from 0 to 1.
    const auto lay = [&](const Material& material, int across, int along, float lift,
                         const auto& place) {
      m.use(material);
      for (int i = 0; i < across; ++i)
        for (int j = 0; j < along; ++j) {
          const auto corner = [&](int a, int b) {
            const Vector p = place(float(a) / across, float(b) / along);
            return Vector{p.x, std::max(rise(p.x, p.z), -0.6f) + lift, p.z};
          };
          if (corner(i, j).y > 0)  // not over water
            m.quad(corner(i, j), corner(i, j + 1), corner(i + 1, j + 1), corner(i + 1, j));
        }
    };
    const auto townAt = [&](int town) {
      return Vector{170 * chance(town, 5) - 85, 0, 110 * chance(town, 6) - 55};
    };
    for (int i = 0; i < 34 && land_.tree != 'p'; ++i) {  // ploughed fields around the towns
      const Vector town = townAt(i % 6);
      const float x = town.x + 62 * (chance(i, 21) - 0.5f),
                  z = town.z + 44 * (chance(i, 22) - 0.5f);
      const float wide = 7 + 7 * chance(i, 23), deep = 5 + 5 * chance(i, 24);
      if (rise(x, z) < 0.2f || rise(x + wide, z + deep) < 0.2f || rise(x + wide, z) < 0.2f)
        continue;
      // Only where it's flat: on a slope it looked like a crate.
      const float heights[] = {rise(x, z), rise(x + wide, z), rise(x + wide / 2, z + deep / 2),
                               rise(x, z + deep), rise(x + wide, z + deep)};
      const auto [low, high] = std::ranges::minmax(heights);
      if (high - low > 2.2f) continue;
      const Colour crops[] = {{168, 148, 74}, {112, 120, 60}, {134, 104, 68}, {150, 156, 86}};
      const Colour crop = mix(crops[i % 4], land_.ground, land_.tree == 's' ? 0.8 : 0.25);
      Material furrows = pattern(Pattern::Planks, crop, shade(crop, -0.12), {}, 0.7f);
      furrows.wear = 0;
      lay(furrows, 7, 7, 0.12f, [&](float a, float b) {
        return Vector{x + wide * a + deep * b * 0.25f, 0, z + deep * b - wide * a * 0.18f};
      });
    }
    Material road = pattern(Pattern::Ground, shade(land_.second, 0.22), shade(land_.second, 0.1),
                            shade(land_.third, 0.2), 6);
    road.wear = 0;
    for (int town = 0; town < 5; ++town) {
      const Vector from = townAt(town), to = townAt(town + 1);
      const Vector side = unit(cross(to - from, {0, 1, 0}));
      lay(road, 1, 46, 0.2f, [&](float a, float b) {
        const float bend = 7 * std::sin(b * 6.28f + town) * b * (1 - b) * 3;
        return from + (to - from) * b + side * (bend + (a - 0.5f) * 1.5f);
      });
    }
    for (int town = 0; town < 6; ++town) {
      const float cx = townAt(town).x, cz = townAt(town).z;
      for (int i = 0; i < 11; ++i) {
        const float x = cx + 22 * (chance(town * 20 + i, 7) - 0.5f),
                    z = cz + 16 * (chance(town * 20 + i, 8) - 0.5f);
        if (rise(x, z) < 0 || rise(x, z) > 4) continue;
        HouseStyle style;
        style.wall = i % 2 ? Colour{196, 178, 148} : Colour{166, 140, 114};
        style.roof = i % 3 ? Colour{140, 72, 50} : Colour{96, 88, 84};
        style.isRuined = chance(i, 9 + town) < count("ruins") * 0.2f;
        style.isLit = false;
        Model house;
        addHouse(house, {}, {7, 4 + 3 * chance(i, 10), 5}, 0, style, i);
        m.join(house, stand(x, z), chance(i, 11) * 90, 0.55f);
      }
    }
    for (int i = 0; i < int(count("smoke")); ++i)
      smoke(stand(160 * chance(i, 12) - 80, 90 * chance(i, 13) - 50), 26, 3.4f, {70, 64, 60});
    Setting& s = scene_.setting;
    s.sun = hour_.sun;
    s.sunFrom = {-0.7f, 0.62f, 0.25f};
    s.skyLight = hour_.sky;
    s.exposure = hour_.exposure * 0.92f;
    s.isPainted = true;
    scene_.camera = {{0, 0, 0}, 90, 50, 0, 175};
    return std::move(scene_);
  }

  void addOneTree(Vector p, int i, float size = 1) {
    const float h = (6 + 4 * chance(i, 6)) * size;
    switch (land_.tree) {
      case 'l':
        return addTree(m, p, h, i);
      case 'f':
        return addFir(m, p, h * 1.25f, i);
      case 's':
        return addFir(m, p, h * 1.2f, i, true);
      case 'p':
        return addPalm(m, p, h * 1.1f, i);
      default:
        return addDeadTree(m, p, h * 0.9f, i);
    }
  }

  void addNature() {
    const int trees = int(count("trees") * 10);
    for (int i = 0; i < trees; ++i) {
      const float z = isField_ ? 20 - 95 * chance(i, 2) : 8 - 80 * chance(i, 2);
      const float free = isField_ ? 27 - z * 0.1f : 9 + std::max(0.f, -z) * 0.12f;
      const float x = (chance(i, 3) < 0.5f ? -1 : 1) * (free + 42 * chance(i, 1));
      if (isField_ ? z > 12 : z > -2) continue;
      addOneTree(at(x, z) - Vector{0, 0.2f, 0}, i + seed_);
    }
    if (land_.tree == 'f' && !isField_)
      for (int i = 0; i < 1300; ++i) {  // woods on the slopes
        const float z = -76 - 150 * chance(i, 151), x = (chance(i, 152) - 0.5f) * (130 - z);
        if (clouds({x * 0.03f + seed_, 8, z * 0.03f}, 3) > 0.47f)
          addFir(m, at(x, z) - Vector{0, 0.5f, 0}, 8 + 6 * chance(i, 153), i);
      }
    for (int i = 0; i < int(count("rocks") * 6); ++i) {
      const float x = (i % 2 ? -1 : 1) * (8 + 30 * chance(i, 21));
      addRock(m, at(x, 6 - 60 * chance(i, 22)) - Vector{0, 0.3f, 0}, 1 + 4 * chance(i, 23), i,
              shade(land_.second, -0.1));
    }
    for (int i = 0; i < 30 && land_.tree != 'd' && land_.tree != 's'; ++i) {
      const float x = (i % 2 ? -1 : 1) * (5 + 26 * chance(i, 31));
      addBush(m, at(x * (isField_ ? 1.6f : 1), 16 - 50 * chance(i, 32)) - Vector{0, 0.15f, 0},
              0.6f + chance(i, 33), i);
    }
  }

  void addBuildings() {
    const int houses = int(count("houses")), ruins = int(count("ruins"));
    for (int i = 0; i < houses + ruins; ++i) {
      HouseStyle style;
      const Colour walls[] = {{186, 168, 136}, {162, 138, 110}, {150, 112, 86}, {176, 172, 160}};
      const Colour roofs[] = {{122, 66, 48}, {92, 86, 82}, {108, 80, 58}};
      style.wall = walls[int(chance(i, 41) * 3.99f)];
      style.roof = roofs[int(chance(i, 42) * 2.99f)];
      style.isRuined = i >= houses;
      style.isLit = !style.isRuined && (isNight_ || &hour_ == &kHours.at("dusk"));
      const int row = i / 2;
      const float side = i % 2 ? -1 : 1;
      const float z = (isField_ ? -32.f : -10.f) - row * 11.f - 5 * chance(i, 43),
                  x = side * ((isField_ ? 24 : 11.5f) + row * 1.5f + 6 * chance(i, 44));
      const float tall = count("tall") ? 9 + 6 * chance(i, 45) : 5 + 2.5f * chance(i, 45);
      addHouse(m, at(x, z) - Vector{0, 0.4f, 0}, {7 + 3 * chance(i, 46), tall, 7},
               side * 90 + 12 * (chance(i, 47) - 0.5f), style, i + seed_);
      if (style.isRuined) addRubble(x - side * 5, z, style.wall, i);
      if (isNight_)
        scene_.setting.lamps.push_back(
            {at(x - side * 6, z) + Vector{0, 2.5f, 0}, light({255, 172, 84}) * 2.6f, 13});
    }
    for (int i = 0; isCity_ && !isField_ && i < 34; ++i) {  // the city goes on behind
      HouseStyle style;
      style.wall = mix(Colour{150, 128, 106}, {176, 168, 152}, chance(i, 141));
      style.roof = i % 3 ? Colour{112, 64, 50} : Colour{88, 84, 82};
      style.isRuined = chance(i, 142) < ruins * 0.12f;
      style.isLit = isNight_;
      addHouse(m, at((chance(i, 143) - 0.5f) * 190, -88 - 60 * chance(i, 144)),
               {9 + 6 * chance(i, 145), 6 + 11 * chance(i, 146), 9}, 90 * float(i % 4), style, i);
    }
    if (count("factory")) {
      addHangar(m, at(-22, -38), {26, 12, 17}, -70, {124, 116, 96});
      addChimney(m, at(-34, -52), 25, 1.6f);
      addChimney(m, at(-26, -56), 22, 1.5f);
      smoke(at(-34, -52) + Vector{0, 25, 0}, 20, 2.6f, {96, 90, 86});
      addTank(m, at(17, -34), {8, 8, 8});
      addTank(m, at(27, -38), {8, 8, 8});
    }
    if (count("bridge")) addBridge(m, {-1, 0.6f, -10}, {-1, 0.6f, -44}, 7);
    if (count("rail"))
      for (int i = 0; i < 5; ++i)
        addWagon(m, at(12 - i * 9.f, -17 - i * 2.5f), 15.5f,
                 i % 2 ? Colour{116, 74, 52} : Colour{92, 96, 74});
    if (count("tower")) {
      addWatchtower(m, at(14, -12), 11, 20);
      addFence(m, at(6, -13), at(34, -18));
    }
    if (count("tents"))
      for (int i = 0; i < 5; ++i)
        addTent(m, at((i % 2 ? -1 : 1) * (9 + 3.f * i), -9 - i * 6.f), 6, i * 40.f);
    if (count("ships"))
      for (int i = 0; i < 3; ++i)
        addShip(m, {-50 + i * 56.f, -1.3f, -120 - i * 36.f}, 62, 160 + i * 12.f);
  }

  // What fell off a house, thrown far by a shell.
  void addRubble(float x, float z, Colour wall, int seed) {
    for (int i = 0; i < 46; ++i) {
      const float out = 7 * chance(i, seed + 60) * chance(i, seed + 61), a = 6.28f * chance(i, 62),
                  size = (0.25f + 0.7f * chance(i, seed + 63)) / (1 + out * 0.14f);
      const Vector p = at(x + std::cos(a) * out, z + std::sin(a) * out * 1.3f);
      m.use(paint(i % 3 ? shade(wall, -0.12) : Colour{120, 94, 80}, 0.05f));
      m.place(p + Vector{0, std::max(0.f, 0.9f - out * 0.5f), 0}, i * 67.f, 1, i * 23.f);
      m.box({}, {size * 1.5f, size * 0.7f, size});
    }
    m.place({});
  }

  void smoke(Vector foot, float high, float size, Colour colour, float thickness = 0.42f) {
    const int puffs = 22;
    for (int i = 0; i < puffs; ++i) {
      const float t = float(i) / puffs;
      scene_.setting.puffs.push_back({foot + Vector{t * t * high * 0.75f + chance(i, 51) * size,
                                                    t * high, chance(i, 52) * size},
                                      size * (0.7f + 2.1f * t), light(colour),
                                      thickness * (1 - t * 0.75f), 0});
    }
  }

  void burn(Vector foot, float size) {
    for (int i = 0; i < 12; ++i) {
      const float t = i / 12.f;
      scene_.setting.puffs.push_back(
          {foot + Vector{(chance(i, 61) - 0.5f) * size, t * size * 1.7f, 0},
           size * (0.75f - 0.5f * t),
           light(t < 0.4f ? Colour{255, 214, 110} : Colour{240, 104, 30}), 0.6f, 1.9f - t});
    }
    scene_.setting.lamps.push_back(
        {foot + Vector{0, size, 0}, light({255, 136, 52}) * 5, size * 11});
    smoke(foot + Vector{0, size * 1.2f, 0}, size * 14, size * 1.1f, {42, 36, 34}, 0.55f);
  }

  void addWar() {
    const char* const ours[] = {"ours", "heavy", "sherman", "gun"};
    const char* const theirs[] = {"theirs", "tiger", "hunter", "panther", "king"};
    for (int i = 0; i < int(count("tanks")); ++i) {
      const float x = (i % 2 ? -1 : 1) * (2.5f + 3.6f * i) * (i ? 1 : -1.3f), z = 7 - i * 5.5f;
      addTankVehicle(m, ours[i % 4], at(x, z),
                     count("towards") ? -70 + 14 * chance(i, 71) : 112 - 34 * chance(i, 71));
      dust(at(x, z + (count("towards") ? -4 : 4)));
    }
    for (int i = 0; i < int(count("parade")); ++i)  // in ranks, facing us
      for (int row = 0; row < 3; ++row)
        addTankVehicle(m, row ? "ours" : "heavy",
                       at((i - (count("parade") - 1) / 2) * 5.4f, 6 - row * 9.f), -90);
    for (int i = 0; i < int(count("parachutes")); ++i) {
      const Vector p{-17 + 34 * chance(i, 75), 7 + 13 * chance(i, 76), -6 - 40 * chance(i, 77)};
      m.use(paint(i % 2 ? Colour{206, 196, 164} : Colour{170, 164, 120}, 0.1f));
      m.lathe(p, {0, 1, 0}, {{2.5f, 0}, {2.3f, 0.9f}, {1.5f, 1.7f}, {0, 2}}, 14);
      m.use(paint({60, 60, 48}));
      for (int k = 0; k < 5; ++k)
        m.tube(p + Vector{std::cos(k * 1.26f) * 2.4f, 0, std::sin(k * 1.26f) * 2.4f},
               p - Vector{0, 3.2f, 0}, 0.03f, 4);
      m.ball(p - Vector{0, 3.9f, 0}, {0.3f, 0.9f, 0.3f}, 8);
    }
    for (int i = 0; i < int(count("targets")); ++i)
      for (int k = 0; k < 4; ++k) {
        m.use(paint(k % 2 ? Colour{186, 48, 34} : Colour{232, 222, 196}, 0.1f));
        m.lathe(at(-7 + i * 7.f, -7) + Vector{0, 2.9f, k * 0.05f}, {0, 0, 1},
                {{2.2f - k * 0.55f, 0}, {0, 0.02f}}, 26);
      }
    if (count("hero")) {  // one close by, the others behind it
      addTankVehicle(m, "heavy", at(-7.6f, 11), -56);
      addTankVehicle(m, "sherman", at(8.2f, 9), -122);
      dust(at(-10, 6));
      dust(at(9, -2));
    }
    const char* const foes[] = {"heavy", "tiger", "panther", "king", "hunter", "elefant", "mouse"};
    if (count("alone")) addTankVehicle(m, foes[int(count("foe"))], at(-0.6f, 13), -58);
    for (int i = 0; i < int(count("enemies")); ++i) {
      const float x = 7 - 8.f * i + 3 * chance(i, 72), z = -26 - 5.f * i;
      addTankVehicle(m, theirs[(i + seed_) % 5], at(x, z), -70 - 30 * chance(i, 73));
      dust(at(x, z - 4));
    }
    for (int i = 0; i < int(count("wrecks")); ++i) {
      const Vector p = at((i % 2 ? -1 : 1) * (8 + 5.f * i), -8 - 9.f * i);
      addTankVehicle(m, theirs[i % 3], p - Vector{0, 0.5f, 0}, 40.f + 70 * i);
      burn(p + Vector{0, 2, 0}, 1.5f);
    }
    for (int i = 0; i < 3 && count("convoy"); ++i) {
      addTruck(m, at(-0.8f + i * 1.5f, 13 - i * 9.f), -62, {92, 96, 62});
      dust(at(i * 1.5f, 8 - i * 9.f));
    }
    for (int i = 0; i < int(count("trucks")); ++i)
      addTruck(m, at(4.5f + i * 0.8f, 2 - i * 9.f), 84, {92, 96, 62});
    if (count("trench")) {
      addSandbags(m, at(-13, 1), at(-3.5f, 3), 4);
      addSandbags(m, at(4, 3), at(14, 0), 4);
      addFence(m, at(-22, -7), at(-5, -6));
      addFence(m, at(5, -6), at(22, -8));
      addCrates(m, at(6, 5), seed_);
      addDrums(m, at(-8, 5), 4, seed_);
    }
    for (int i = 0; i < int(count("hedgehogs") * 5); ++i)
      addHedgehog(m, at(-20 + 40 * chance(i, 81), 1 - 26 * chance(i, 82)), 2.4f, i * 31.f);
    if (count("crates")) {
      addCrates(m, at(-6.5f, 5), 1);
      addCrates(m, at(-9.5f, 3), 2);
      addCrates(m, at(7.5f, 4), 3);
      addDrums(m, at(10, 5), 6, 3);
    }
    for (int i = 0; i < int(count("planes")); ++i)
      addPlane(m, {-30 + 22.f * i, 26 + 4.f * (i % 2), -62 - 10.f * i}, 168, {104, 108, 92});
    for (int i = 0; i < int(count("smoke")); ++i)
      smoke(at(-46 + 95 * chance(i, 91), -95 - 40 * chance(i, 92)), 70, 7, {58, 52, 50}, 0.5f);
    for (int i = 0; i < int(count("fires")); ++i)
      burn(at((i % 2 ? 1 : -1) * (13 + 12 * chance(i, 95)), -16 - 13.f * i), 2.2f);
    if (count("moon")) {
      m.use(lamp({240, 226, 180}, 0.6f));
      m.ball({9, 13, -76}, {4.5f, 4.5f, 4.5f});
    }
    if (count("flag")) addFlag(m, at(-5, 4), 8, {178, 40, 30});
    if (isNight_ && count("lamps"))
      for (int i = 0; i < 6; ++i) {
        const Vector p = at((i % 2 ? -1 : 1) * 6.f, 4 - i * 8.f);
        addLampPost(m, p, 5);
        scene_.setting.lamps.push_back({p + Vector{0.9f, 4.3f, 0}, light({255, 184, 100}) * 3, 13});
      }
  }

  void dust(Vector foot) {
    if (land_.tree == 's') return;
    for (int i = 0; i < 5; ++i)
      scene_.setting.puffs.push_back(
          {foot + Vector{(chance(i, 55) - 0.5f) * 4, 0.3f + 0.14f * i, (chance(i, 56) - 0.5f) * 3},
           1 + 0.25f * i, light(shade(land_.second, 0.1)), 0.06f, 0});
  }

  struct Hole {  // torn by a shell
    float x, z, radius;
  };

  const Land& land_;
  const Hour& hour_;
  bool isBeach_, isCity_, isNight_, isField_ = false;
  std::map<std::string, float> things_;
  int seed_ = 0;
  std::vector<Hole> holes_;
  Scene scene_;
  Model& m = scene_.model;
};

Scene buildLandscape(const Words& words) {
  return Landscape(words).build();
}
const SceneKind landscape("landscape", buildLandscape);

const std::map<std::string, std::string>& places() {
  static const auto all = [] {
    std::map<std::string, std::string> result;
    std::istringstream in(source("places.txt"));
    for (std::string line; std::getline(in, line);)
      if (const size_t blank = line.find(' '); !line.empty() && line[0] != '#')
        result[line.substr(0, blank)] = line.substr(blank + 1);
    return result;
  }();
  return all;
}

// A painted scene: a place of art/places.txt. Narrow pictures show its middle. What panels will
// stand on steps back: scene war_room back
std::string drawScene(const Picture& p) {
  const auto place = places().find(p.argument(0));
  if (place == places().end()) throw std::runtime_error("no place is called " + p.argument(0));
  const double w = p.width, h = p.height, wide = std::max(w, h * 1.45);
  const bool isInside =
      place->second.compare(0, 5, "room ") == 0 || place->second.compare(0, 5, "hall ") == 0;
  const bool isBack = p.has("back");
  const std::string painted =
      modelled((isInside ? "" : "landscape ") + place->second, {(w - wide) / 2, 0, wide, h});
  return svg("<filter id='grade' x='0' y='0' width='1' height='1' "
             "color-interpolation-filters='sRGB'><feColorMatrix type='saturate' values='$'/>"
             "<feGaussianBlur stdDeviation='$' edgeMode='duplicate'/></filter>",
             (isInside ? 0.8 : 1) * (isBack ? 0.85 : 1), isBack ? 2 : 0) +
         (isBack ? svg("<g transform='translate($ $) scale(1.01)'>", w * -0.005, h * -0.005) +
                       "<g filter='url(#grade)'>" + painted + "</g></g>"  // its edge fades
          : isInside ? "<g filter='url(#grade)'>" + painted + "</g>"
                     : painted) +
         (isBack ? svg("<rect width='$' height='$' fill='#0c100e' opacity='.3'/>", w, h) : "") +
         svg("<rect width='$' height='$' fill='url(#vignette)' opacity='.75'/>", w, h);
}
const Family scene("scene", drawScene);

// The same behind a brass frame, as the ground of an entry, perhaps with an icon and a word: window
// war_room
std::string drawWindow(const Picture& p) {
  const double w = p.width, h = p.height;
  const std::string icon = p.argument(1, ""), word = p.argument(2, "");
  return drawScene(p) + (icon.empty() ? "" : iconIn(icon, {w * 0.1, h * 0.04, w * 0.8, h * 0.8})) +
         svg("<rect x='2' y='2' width='$' height='$' rx='4' fill='none' "
             "stroke='#15100a' stroke-width='8'/>"
             "<rect x='2.5' y='2.5' width='$' height='$' rx='4' fill='none' "
             "stroke='url(#brass)' stroke-width='4'/>",
             w - 4, h - 4, w - 5, h - 5) +
         (word.empty()
              ? ""
              : lettering(word, {w * 0.08, h * 0.68, w * 0.84, h * 0.26}, colour("white")));
}
const Family window("window", drawWindow);

}  // namespace
