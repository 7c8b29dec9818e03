#include "model/Vehicles.h"

#include <algorithm>
#include <map>
#include <mutex>
#include <stdexcept>

bool TankPlan::has(const char* extra) const {
  return extras.find(extra) != std::string::npos;
}

TankPlan::TankPlan(const std::vector<std::string>& a) {
  body = a.at(0), hull = a.at(1), turret = a.at(2), paint = a.at(3), extras = a.at(4);
  const auto number = [&](size_t i) { return std::stof(a.at(i)); };
  length = number(5), height = number(6), wheels = int(number(7)), turretPlace = number(8) / 100;
  turretLength = number(9), calibre = number(10), barrel = number(11);
  width = std::clamp(length * 0.4f + 8, 19.f, 42.f);
}

TankPlan sceneTank(const std::string& name) {
  static const std::map<std::string, std::vector<std::string>> all = {
      {"ours", {"turret", "slope", "round", "green", "-", "61", "27", "5", "38", "25", "85", "46"}},
      {"heavy",
       {"turret", "slope", "round", "green", "brake", "67", "27", "6", "40", "29", "122", "50"}},
      {"light", {"turret", "glacis", "drum", "drab", "-", "45", "24", "5", "46", "18", "37", "18"}},
      {"gun",
       {"casemate", "slope", "slab", "green", "-", "61", "25", "5", "36", "30", "100", "44"}},
      {"theirs",
       {"turret", "step", "box", "ambush", "brake+skirt", "59", "27", "8", "46", "24", "75", "36"}},
      {"tiger",
       {"turret", "step", "drum", "yellow", "brake+lapped", "63", "30", "8", "48", "28", "88",
        "50"}},
      {"hunter",
       {"casemate", "slope", "slab", "ambush", "skirt", "62", "23", "8", "40", "30", "75", "34"}},
  };
  return TankPlan(all.at(name));
}

void addTankVehicle(Model& scene, const std::string& name, Vector foot, float turnDegrees) {
  static std::map<std::string, Model> models;
  static std::mutex mutex;
  const std::lock_guard lock(mutex);
  if (!models.count(name)) models[name] = tankModel(sceneTank(name));
  scene.join(models.at(name), foot, turnDegrees, 0.1f);
}

namespace {

const Material kRubber = paint({30, 30, 30}, 0.1f);
const Material kTrack = metal({92, 84, 74}, 0.35f);
const Material kSteel = metal({120, 122, 122}, 0.5f);
const Material kDark = paint({16, 17, 18}, 0.1f);
const Material kWood = paint({122, 84, 46}, 0.15f);
const Material kCanvas = paint({128, 116, 82}, 0.05f);

Material coat(const std::string& name) {
  static const std::map<std::string, Material> coats = {
      {"green", paint({78, 82, 58}, 0.22f)},
      {"drab", paint({96, 88, 66}, 0.2f)},
      {"grey", paint({104, 110, 114}, 0.25f)},
      {"sand", paint({166, 144, 108}, 0.18f)},
      {"white", paint({212, 212, 204}, 0.18f)},
      {"bronze", paint({66, 76, 68}, 0.22f)},
      {"yellow", paint({156, 136, 98}, 0.2f)},
      {"ambush", pattern(Pattern::Camouflage, {158, 138, 92}, {86, 92, 58}, {98, 66, 46}, 13)},
      {"spots", pattern(Pattern::Camouflage, {178, 156, 104}, {90, 100, 62}, {138, 108, 70}, 9)},
      {"island", pattern(Pattern::Camouflage, {128, 120, 72}, {78, 92, 56}, {116, 78, 46}, 11)},
      {"french", pattern(Pattern::Camouflage, {92, 108, 70}, {136, 108, 66}, {72, 82, 74}, 13)},
  };
  const auto found = coats.find(name);
  if (found == coats.end()) throw std::runtime_error("tanks have no paint " + name);
  Material m = found->second;
  m.wear = 1.1f;
  m.mud = 11;
  return m;
}

// Points of the way that the track takes round its wheels, counter-clockwise from the front.
std::vector<Vector> trackWay(const TankPlan& tank, float top, float wheel) {
  const float front = tank.length / 2 - top * 0.34f, high = top * 0.64f, r = top * 0.32f;
  const float contact = tank.length * 0.34f;
  std::vector<Vector> way;
  const auto arc = [&](float x, float y, float radius, float from, float to) {
    for (int i = 0; i <= 6; ++i) {
      const float a = (from + (to - from) * i / 6) * 0.0174533f;
      way.push_back({x + std::cos(a) * radius, y + std::sin(a) * radius, 0});
    }
  };
  arc(front, high, r, 88, -42);
  arc(contact, wheel, wheel, -42, -90);
  arc(-contact, wheel, wheel, -90, -138);
  arc(-front, high, r, -138, -268);
  for (int i = 1; i < 8; ++i)  // it sags between the rollers
    way.push_back({-front + 2 * front * i / 8,
                   high + r - std::fabs(std::sin(i * 3.1416f / 2)) * top * 0.04f, 0});
  return way;
}

void addTrack(Model& m, const TankPlan& tank, float top, float wheel, float z, float width) {
  const auto way = trackWay(tank, top, wheel);
  const float pitch = std::max(1.5f, tank.length / 42), thick = 0.75f;
  float left = 0;
  m.use(kTrack);
  for (size_t i = 0; i < way.size(); ++i) {
    const Vector a = way[i], b = way[(i + 1) % way.size()];
    const float l = length(b - a);
    if (l < 0.01f) continue;
    const float angle = std::atan2(b.y - a.y, b.x - a.x) / 0.0174533f;
    for (; left < l; left += pitch) {
      const Vector p = a + (b - a) * (left / l);
      m.place({p.x, p.y, z}, 0, 1, angle);
      m.box({0, 0, 0}, {pitch * 0.86f, thick, width});
      m.box({0, -thick * 0.7f, 0}, {pitch * 0.3f, thick * 0.8f, width * 0.94f});
    }
    left -= l;
  }
  m.place({});
}

void addWheel(Model& m, const Material& coat, Vector middle, float radius, float side,
              float width) {
  m.use(kRubber);
  m.lathe(middle, {0, 0, side}, {{radius, -width}, {radius, 0}, {radius * 0.84f, width * 0.08f}},
          22);
  m.use(coat);
  m.lathe(middle, {0, 0, side},
          {{radius * 0.84f, width * 0.08f},
           {radius * 0.78f, -width * 0.12f},
           {radius * 0.42f, -width * 0.3f},
           {radius * 0.34f, width * 0.1f},
           {radius * 0.26f, width * 0.26f},
           {0, width * 0.28f}},
          22);
  m.use(kDark);
  for (int i = 0; i < 6; ++i) {
    const float a = i * 1.0472f + 0.3f;
    m.ball(middle + Vector{std::cos(a) * radius * 0.6f, std::sin(a) * radius * 0.6f,
                           -side * width * 0.22f},
           {radius * 0.09f, radius * 0.09f, width * 0.08f}, 6);
  }
}

void addRunningGear(Model& m, const TankPlan& tank, const Material& coat, float top,
                    float trackWidth) {
  const float contact = tank.length * 0.34f, gap = 2 * contact / std::max(1, tank.wheels - 1);
  const bool isLapped = tank.has("lapped");
  const float wheel = std::min(top * 0.46f, gap * (isLapped ? 0.86f : 0.485f));
  for (const float side : {-1.f, 1.f}) {
    const float z = side * (tank.width / 2 - trackWidth / 2);
    addTrack(m, tank, top, wheel + 0.5f, z, trackWidth);
    for (int i = 0; i < tank.wheels; ++i) {
      const float out = isLapped && i % 2 ? trackWidth * 0.02f : trackWidth * 0.34f;
      addWheel(m, coat, {contact - gap * i, wheel + 0.9f, z + side * out}, wheel, side,
               trackWidth * 0.26f);
    }
    const float end = tank.length / 2 - top * 0.34f;
    for (const float x : {end, -end}) {  // sprocket and idler, with teeth
      addWheel(m, coat, {x, top * 0.64f, z + side * trackWidth * 0.36f}, top * 0.25f, side,
               trackWidth * 0.2f);
      m.use(kTrack);
      for (int i = 0; i < 12; ++i) {
        const float a = i * 0.5236f;
        m.place({x + std::cos(a) * top * 0.27f, top * 0.64f + std::sin(a) * top * 0.27f,
                 z + side * trackWidth * 0.3f},
                0, 1, i * 30);
        m.box({}, {top * 0.06f, top * 0.05f, trackWidth * 0.1f});
      }
      m.place({});
    }
    if (wheel < top * 0.34f)
      for (int i = 0; i < 4; ++i)
        addWheel(m, coat,
                 {contact * (0.75f - 0.5f * i), top * 0.84f, z + side * trackWidth * 0.34f},
                 top * 0.075f, side, trackWidth * 0.2f);
    m.use(kDark);  // the dark behind the wheels
    m.box({0, top * 0.5f, side * (tank.width / 2 - trackWidth - 0.7f)},
          {tank.length * 0.82f, top * 0.6f, 0.4f});
  }
}

std::vector<Vector> rectangle(float x0, float x1, float z, float y) {
  return {{x1, y, -z}, {x1, y, z}, {x0, y, z}, {x0, y, -z}};
}

// Rounded like an egg; corner 2 is an ellipse, more is boxier.
std::vector<Vector> ring(Vector middle, float a, float b, float corner, int points = 24) {
  std::vector<Vector> result;
  for (int i = 0; i < points; ++i) {
    const float t = 6.2831853f * i / points, c = std::cos(t), s = std::sin(t);
    result.push_back(middle + Vector{std::copysign(std::pow(std::fabs(c), 2 / corner), c) * a, 0,
                                     std::copysign(std::pow(std::fabs(s), 2 / corner), s) * b});
  }
  return result;
}

void addBarrel(Model& m, const TankPlan& tank, const Material& coat, Vector root, float reach,
               float rise = 0) {
  const float r = tank.calibre * 0.0068f + 0.32f;
  const Vector along = unit({1, rise, 0});
  m.use(coat);
  const bool hasBrake = tank.has("brake");
  m.lathe(root, along,
          {{r * 1.9f, -1},
           {r * 1.8f, reach * 0.06f},
           {r * 1.45f, reach * 0.12f},
           {r * 1.35f, reach * 0.45f},
           {r * 1.1f, reach * 0.47f},
           {r, reach * (hasBrake ? 0.88f : 0.97f)},
           {r * (hasBrake ? 1 : 1.16f), reach * (hasBrake ? 0.9f : 0.972f)},
           {r * (hasBrake ? 1 : 1.16f), reach},
           {r * 0.62f, reach}},
          18);
  if (hasBrake) {
    const float s = reach * 0.88f, l = std::max(r * 4.5f, reach * 0.09f);
    m.lathe(root + along * s, along,
            {{r, 0},
             {r * 1.75f, l * 0.12f},
             {r * 1.75f, l * 0.38f},
             {r * 1.05f, l * 0.42f},
             {r * 1.05f, l * 0.58f},
             {r * 1.6f, l * 0.62f},
             {r * 1.5f, l},
             {r * 0.6f, l}},
            18);
  }
  m.use(kDark);
  m.lathe(root + along * (reach + (hasBrake ? r * 0.2f : -0.1f)), along,
          {{r * 0.65f, 0.15f}, {0, 0.15f}}, 14);
}

void addTurret(Model& m, const TankPlan& tank, const Material& coat, float middleX, float foot,
               float top, float size, float width, float barrel) {
  const std::string& kind = tank.turret;
  const float a = size / 2, b = width / 2, h = top - foot;
  m.use(coat);
  const Vector low{middleX, foot, 0}, high{middleX, top, 0};
  m.lathe({middleX, foot - 0.6f, 0}, {0, 1, 0},
          {{std::min(a, b) * 0.98f, 0}, {std::min(a, b) * 0.98f, 1.4f}}, 28);
  float front = a * 0.9f;
  if (kind == "round") {
    m.loft(ring(low + Vector{0, h * 0.08f, 0}, a * 0.96f, b * 0.94f, 2.5f),
           ring(low + Vector{0, h * 0.42f, 0}, a, b, 2.4f), true);
    m.loft(ring(low + Vector{0, h * 0.42f, 0}, a, b, 2.4f),
           ring(high - Vector{a * 0.04f, h * 0.14f, 0}, a * 0.82f, b * 0.78f, 2.3f), true);
    m.loft(ring(high - Vector{a * 0.04f, h * 0.14f, 0}, a * 0.82f, b * 0.78f, 2.3f),
           ring(high - Vector{a * 0.06f, 0, 0}, a * 0.5f, b * 0.46f, 2), true);
  } else if (kind == "dome") {
    m.loft(ring(low, a, b * 1.05f, 2), ring(low + Vector{0, h * 0.5f, 0}, a * 0.84f, b * 0.86f, 2),
           true);
    m.loft(ring(low + Vector{0, h * 0.5f, 0}, a * 0.84f, b * 0.86f, 2),
           ring(high, a * 0.42f, b * 0.4f, 2), true);
    front = a * 0.8f;
  } else if (kind == "drum") {
    m.loft(ring(low, a, b, 2.8f, 32), ring(high, a * 0.985f, b * 0.985f, 2.8f, 32), true);
  } else if (kind == "cone") {
    m.loft(ring(low, a, b, 2.2f), ring(high, a * 0.72f, b * 0.74f, 2.2f), true);
    front = a * 0.82f;
  } else if (kind == "wedge") {
    const auto plan = [&](float y, float s, float t) {
      return std::vector<Vector>{
          {middleX + a * s, y, -b * 0.5f * t},      {middleX + a * s, y, b * 0.5f * t},
          {middleX + a * 0.35f * s, y, b * t},      {middleX - a * 0.85f, y, b * 0.82f * t},
          {middleX - a, y, b * 0.55f * t},          {middleX - a, y, -b * 0.55f * t},
          {middleX - a * 0.85f, y, -b * 0.82f * t}, {middleX + a * 0.35f * s, y, -b * t}};
    };
    m.loft(plan(foot, 1, 1), plan(top, 0.9f, 0.72f), false);
    front = a * 0.94f;
  } else if (kind == "slab") {
    m.loft(rectangle(middleX - a, middleX + a, b, foot),
           rectangle(middleX - a * 0.96f, middleX + a * 0.9f, b * 0.88f, top), false);
  } else {  // faceted box
    const auto plan = [&](float y, float s) {
      return std::vector<Vector>{
          {middleX + a * s, y, -b * 0.66f * s}, {middleX + a * s, y, b * 0.66f * s},
          {middleX + a * 0.55f * s, y, b * s},  {middleX - a * 0.7f, y, b * s},
          {middleX - a * s, y, b * 0.62f * s},  {middleX - a * s, y, -b * 0.62f * s},
          {middleX - a * 0.7f, y, -b * s},      {middleX + a * 0.55f * s, y, -b * s}};
    };
    m.loft(plan(foot, 1), plan(top, 0.9f), false);
  }
  // Mantlet and gun.
  const float gun = foot + h * 0.46f, r = tank.calibre * 0.0068f + 0.32f;
  if (kind == "dome" || kind == "round")
    m.ball({middleX + front * 0.92f, gun, 0}, {a * 0.24f, h * 0.34f, b * 0.46f}, 18);
  else
    m.block({middleX + front, gun - h * 0.32f, 0}, {a * 0.24f + r, h * 0.64f, b * 0.95f}, 0.8f,
            0.95f);
  addBarrel(m, tank, coat, {middleX + front + a * 0.08f, gun, 0}, barrel);
  m.use(kDark);
  m.lathe({middleX + front + a * 0.16f + r * 0.5f, gun + h * 0.08f, b * 0.32f}, {1, 0, 0},
          {{0.35f, 0}, {0.3f, 2}, {0, 2}}, 8);
  // Cupola, hatch, lifting eyes, and a bin behind.
  if (size > 13) {
    const float c = std::min(b * 0.3f, 3.2f);
    m.use(coat);
    m.lathe({middleX - a * 0.25f, top - 0.3f, -b * 0.3f}, {0, 1, 0},
            {{c, 0}, {c * 0.96f, c * 0.62f}, {c * 0.8f, c * 0.82f}, {0, c * 0.86f}}, 18);
    m.use(kDark);
    for (int i = 0; i < 7; ++i) {
      const float t = i * 0.9f;
      m.box({middleX - a * 0.25f + std::cos(t) * c * 0.96f, top + c * 0.24f,
             -b * 0.3f + std::sin(t) * c * 0.96f},
            {c * 0.2f, c * 0.2f, c * 0.2f});
    }
    m.use(coat);
    m.lathe({middleX - a * 0.05f, top - 0.1f, b * 0.34f}, {0, 1, 0},
            {{c * 0.78f, 0}, {c * 0.74f, 0.5f}, {0, 0.6f}}, 16);
    if (kind != "dome")
      m.block({middleX - a * 1.06f, foot + h * 0.2f, 0}, {a * 0.26f, h * 0.55f, b * 1.1f}, 0.9f,
              0.95f);
    Material aerial = kSteel;
    aerial.isFitted = false;
    m.use(aerial);
    if (tank.has("aerial"))
      m.tube({middleX - a * 0.7f, top - 0.5f, b * 0.5f},
             {middleX - a * 0.95f, top + h * 1.2f, b * 0.5f}, 0.13f, 5);
  }
}

void addDeck(Model& m, const TankPlan& tank, const Material& coat, float top, float roof,
             float trackWidth) {
  const float l = tank.length, w = tank.width;
  m.use(kDark);  // grilles over the engine
  for (int i = 0; i < 5; ++i)
    m.box({-l * (0.27f + i * 0.026f), roof + 0.05f, 0}, {l * 0.012f, 0.3f, w * 0.36f});
  for (const float side : {-1.f, 1.f}) {
    const float z = side * (w / 2 - trackWidth / 2);
    m.use(coat);
    m.box({-l * 0.01f, top + 0.15f, z}, {l * 0.94f, 0.35f, trackWidth * 1.06f});  // fender
    m.place({l * 0.47f, top + 0.12f, z}, 0, 1, -24);
    m.box({l * 0.02f, 0, 0}, {l * 0.055f, 0.35f, trackWidth * 1.06f});
    m.place({});
    if (tank.hull != "slope" || side > 0)
      m.box({-l * 0.2f, top + 1.4f, z}, {l * 0.12f, 2.3f, trackWidth * 0.7f});
    m.use(kWood);  // tools
    m.tube({l * 0.02f, top + 0.8f, z}, {l * 0.2f, top + 0.8f, z}, 0.28f, 6);
    m.use(kSteel);
    m.box({l * 0.22f, top + 0.7f, z}, {1.8f, 0.35f, 1.3f});
    m.lathe({-l * 0.49f, top * 0.95f, side * w * 0.2f}, {-1, 0.25f, 0},
            {{0.9f, -1}, {0.9f, 2.4f}, {0.6f, 2.4f}}, 10);  // exhaust
    m.use(metal({214, 206, 170}, 0.9f));
    m.ball({l * 0.42f, top + 1.5f, side * w * 0.3f}, {0.6f, 0.9f, 0.9f}, 10);  // lamp
  }
}

void addHull(Model& m, const TankPlan& tank, const Material& coat, float top, float roof,
             float trackWidth) {
  const float l = tank.length, w = tank.width, inner = w - 2 * trackWidth;
  m.use(coat);
  // Between the tracks.
  m.prism({{-l * 0.46f, top * 0.9f, 0},
           {-l * 0.42f, top * 0.3f, 0},
           {l * 0.36f, top * 0.3f, 0},
           {l * 0.47f, top * 0.72f, 0},
           {l * 0.4f, top * 1.04f, 0}},
          0, inner);
  if (tank.hull == "slope") {
    m.loft(rectangle(-l * 0.47f, l * 0.46f, w / 2 * 0.98f, top),
           rectangle(-l * 0.38f, l * 0.24f, w / 2 * 0.74f, roof), false);
  } else if (tank.hull == "glacis") {
    m.loft(rectangle(-l * 0.47f, l * 0.45f, w / 2 * 0.96f, top),
           rectangle(-l * 0.44f, l * 0.25f, w / 2 * 0.92f, roof), false);
  } else if (tank.hull == "wrap") {
    m.prism({{-l * 0.46f, top * 0.8f, 0},
             {-l * 0.43f, roof, 0},
             {l * 0.3f, roof, 0},
             {l * 0.33f, top * 1.02f, 0},
             {l * 0.45f, top * 0.8f, 0}},
            0, inner * 1.04f);
  } else {  // stepped plates
    m.loft(rectangle(-l * 0.46f, l * 0.3f, w / 2 * 0.94f, top),
           rectangle(-l * 0.44f, l * 0.275f, w / 2 * 0.92f, roof), false);
    m.prism({{l * 0.28f, top, 0},
             {l * 0.28f, top + (roof - top) * 0.34f, 0},
             {l * 0.46f, top * 0.98f, 0},
             {l * 0.44f, top * 0.7f, 0}},
            0, inner * 1.06f);
  }
  // Driver's visor and bow gun.
  const float face = tank.hull == "slope" || tank.hull == "glacis" ? l * 0.355f
                     : tank.hull == "wrap"                         ? l * 0.315f
                                                                   : l * 0.29f;
  const float eye = top + (roof - top) * (tank.hull == "step" ? 0.66f : 0.5f);
  m.use(kDark);
  m.box({face, eye, -w * 0.2f}, {2, 0.7f, 2.6f});
  m.use(coat);
  m.ball({face, eye, w * 0.2f}, {1.4f, 1.4f, 1.4f}, 12);
  m.use(kDark);
  m.tube({face, eye, w * 0.2f}, {face + 3, eye, w * 0.2f}, 0.28f, 8);
  // Spare links on the bow, a cable along the side.
  m.use(kTrack);
  for (int i = 0; i < 5; ++i) m.box({l * 0.435f, top * 0.98f, (i - 2) * 2.1f}, {0.9f, 1.6f, 1.8f});
  m.use(kSteel);
  for (int i = 0; i < 8; ++i)
    m.tube({-l * 0.3f + l * 0.07f * i, roof - (roof - top) * (0.3f + 0.12f * (i % 2)), w * 0.465f},
           {-l * 0.3f + l * 0.07f * (i + 1), roof - (roof - top) * (0.3f + 0.12f * ((i + 1) % 2)),
            w * 0.465f},
           0.22f, 5);
  if (tank.has("skirt")) {
    m.use(coat);
    for (const float side : {-1.f, 1.f})
      for (int i = 0; i < 5; ++i)
        m.box({l * (-0.34f + 0.17f * i), top * 0.82f, side * (w / 2 + 0.6f)},
              {l * 0.16f, top * 0.62f, 0.3f});
  }
}

}  // namespace

Model tankModel(const TankPlan& tank) {
  const Material paint = coat(tank.paint);
  const float l = tank.length, w = tank.width, h = tank.height;
  const bool isWrapped = tank.hull == "wrap";
  const float top = h * (isWrapped ? 0.56f : 0.4f), trackWidth = w * 0.17f;
  const float roof = h * (tank.body == "open" ? 0.54f : isWrapped ? 0.64f : 0.62f);
  const float place = l / 2 - tank.turretPlace * l;
  Model m;
  addRunningGear(m, tank, paint, top, trackWidth);
  addHull(m, tank, paint, top, roof, trackWidth);
  if (isWrapped) {  // the armour hangs down outside the wheels
    m.use(paint);
    for (const float side : {-1.f, 1.f}) {
      m.box({0, top * 0.6f, side * (w / 2 + 0.3f)}, {l * 0.74f, top * 0.42f, 0.5f});
      for (int i = 0; i < 5; ++i)
        m.box({l * (-0.28f + 0.14f * i), top * 0.62f, side * (w / 2 + 0.6f)},
              {l * 0.05f, top * 0.2f, 0.4f});
    }
  }
  addDeck(m, tank, paint, top, roof, trackWidth);

  if (tank.body == "turret") {
    const float wide =
        std::min(w * 0.86f, tank.turretLength * (tank.turret == "slab" ? 0.86f : 0.92f));
    addTurret(m, tank, paint, place, roof, h * 0.95f, tank.turretLength, wide, tank.barrel);
    if (tank.has("more"))  // small turrets before and behind the great one
      for (const float x : {l * 0.27f, -l * 0.33f}) {
        TankPlan small = tank;
        small.turret = "cone", small.calibre = 45, small.extras.clear();
        addTurret(m, small, paint, x, roof - 1, roof + h * 0.17f, 12, 12, 11);
      }
    if (tank.has("hullgun"))
      addBarrel(m, tank, paint, {l * 0.3f, roof - h * 0.13f, w * 0.27f}, l * 0.22f);
    if (tank.has("rockets")) {
      m.use(paint);
      for (int i = 0; i < 10; ++i)
        for (int j = 0; j < 3; ++j)
          m.tube({place - 10, h * 1.04f + j * 1.9f, (i - 4.5f) * 2},
                 {place + 12, h * 1.08f + j * 1.9f, (i - 4.5f) * 2}, 0.8f, 10);
    }
  } else if (tank.body == "casemate") {
    const float a2 = tank.turretLength / 2, wide = w * 0.47f;
    m.use(paint);
    m.loft(rectangle(place - a2, place + a2, wide, roof - h * 0.2f),
           rectangle(place - a2 * 0.9f, place + a2 * 0.66f, wide * 0.78f, h * 0.96f), false);
    const float gun = roof + (h - roof) * 0.28f, front = place + a2 * 0.82f;
    m.ball({front, gun, 0}, {3.2f, (h - roof) * 0.48f, w * 0.17f}, 18);
    addBarrel(m, tank, paint, {front + 1.5f, gun, 0}, tank.barrel);
    m.use(paint);
    m.lathe({place - a2 * 0.3f, h * 0.95f, -wide * 0.4f}, {0, 1, 0},
            {{2.6f, 0}, {2.5f, 1.5f}, {2, 2}, {0, 2.1f}}, 16);
  } else {
    // A gun behind plates, open to the sky.
    const float a2 = tank.turretLength / 2, wide = w * 0.42f, wall = 0.7f, y = roof - 0.5f;
    m.use(paint);
    const auto plate = [&](Vector p, Vector q, float high) {
      m.quad(p, q, q + Vector{0, high, 0}, p + Vector{0, high, 0});
      const Vector in = unit(cross(q - p, {0, 1, 0})) * wall;
      m.quad(p + in, p + in + Vector{0, high, 0}, q + in + Vector{0, high, 0}, q + in);
      m.quad(p + Vector{0, high, 0}, q + Vector{0, high, 0}, q + in + Vector{0, high, 0},
             p + in + Vector{0, high, 0});
    };
    const float high = h * 0.98f - y, x0 = place - a2, x1 = place + a2 * 0.7f;
    plate({x1, y, wide}, {x1 + a2 * 0.2f, y, wide * 0.4f}, high);
    plate({x1 + a2 * 0.2f, y, wide * 0.4f}, {x1 + a2 * 0.2f, y, -wide * 0.4f}, high * 0.55f);
    plate({x1 + a2 * 0.2f, y, -wide * 0.4f}, {x1, y, -wide}, high);
    plate({x0, y, wide}, {x1, y, wide}, high * 0.86f);
    plate({x1, y, -wide}, {x0, y, -wide}, high * 0.86f);
    m.use(kSteel);
    m.block({place, y, 0}, {a2 * 0.8f, high * 0.55f, wide * 0.5f}, 0.8f, 0.8f);  // breech
    const float gun = y + high * 0.66f;
    m.use(paint);
    m.box({x1, gun, 0}, {a2 * 0.5f, tank.calibre * 0.022f + 2, tank.calibre * 0.02f + 2.5f});
    addBarrel(m, tank, paint, {x1 + 1, gun, 0}, tank.barrel, tank.calibre > 100 ? 0.16f : 0.05f);
  }

  return m;
}
