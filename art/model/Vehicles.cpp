#include "model/Vehicles.h"

#include <algorithm>
#include <map>
#include <mutex>
#include <stdexcept>

#include "model/OpenGuns.h"
#include "model/TankGear.h"
#include "model/TankGuns.h"
#include "model/TankHulls.h"
#include "model/TankLoad.h"

bool TankPlan::has(const char* extra) const {
  return extras.find(extra) != std::string::npos;
}

TankPlan::TankPlan(const std::vector<std::string>& a) {
  body = a.at(0), hull = a.at(1), turret = a.at(2), paint = a.at(3), extras = a.at(4);
  const auto number = [&](size_t i) { return std::stof(a.at(i)); };
  length = number(5), height = number(6), wheels = int(number(7)), turretPlace = number(8) / 100;
  turretLength = number(9), calibre = number(10), barrel = number(11);
}

TankPlan sceneTank(const std::string& name) {
  static const std::map<std::string, std::vector<std::string>> all = {
      {"ours", {"turret", "t34", "t34_85", "green", "-", "61", "27", "5", "38", "25", "85", "46"}},
      {"heavy", {"turret", "is", "is", "green", "brake", "67", "27", "6", "40", "29", "122", "50"}},
      {"light",
       {"turret", "stuart", "stuart", "drab", "-", "45", "26", "4", "48", "15", "37", "20"}},
      {"gun", {"casemate", "su", "ball", "green", "-", "61", "25", "5", "36", "30", "100", "56"}},
      {"theirs",
       {"turret", "pz4", "panzer", "ambush", "brake+skirt", "59", "27", "8", "45", "21", "75",
        "36"}},
      {"tiger",
       {"turret", "tiger", "tiger", "yellow", "brake", "63", "30", "8", "46", "27", "88", "49"}},
      {"sherman",
       {"turret", "sherman", "sherman", "drab", "sandbags+logs", "58", "27", "6", "45", "22", "75",
        "30"}},
      {"panther",
       {"turret", "panther", "panther", "ambush", "brake+leaves", "69", "30", "8", "45", "25", "75",
        "52"}},
      {"king",
       {"turret", "king_tiger", "king_tiger", "spots", "brake+links", "74", "31", "9", "46", "31",
        "88", "58"}},
      {"elefant",
       {"casemate", "elefant", "ball", "grey", "brake", "68", "30", "6", "70", "34", "88", "58"}},
      {"mouse",
       {"turret", "maus", "maus", "yellow", "skirt", "90", "37", "12", "68", "40", "128", "66"}},
      {"jagdtiger",
       {"casemate", "jagdtiger", "ball", "ambush", "brake", "78", "29", "9", "52", "36", "128",
        "70"}},
      {"hunter",
       {"casemate", "jagdpz4", "collar", "ambush", "skirt", "59", "19", "8", "42", "32", "75",
        "52"}},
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

const Material kSteel = metal({120, 122, 122}, 0.5f);
const Material kGrille = paint({52, 54, 48}, 0.1f);
const Material kWood = paint({122, 84, 46}, 0.15f);
const Material kCanvas = paint({128, 116, 82}, 0.05f);

Material coat(const std::string& name) {
  static const std::map<std::string, Material> coats = {
      {"green", paint({78, 82, 58}, 0.22f)},
      {"drab", paint({96, 88, 66}, 0.2f)},
      {"grey", paint({104, 110, 114}, 0.25f)},
      {"sand", paint({166, 144, 108}, 0.18f)},
      {"white", paint({212, 212, 204}, 0.18f)},
      {"bronze", paint({82, 92, 78}, 0.22f)},
      {"yellow", paint({156, 136, 98}, 0.2f)},
      {"ambush", pattern(Pattern::Camouflage, {158, 138, 92}, {86, 92, 58}, {98, 66, 46}, 13)},
      {"spots", pattern(Pattern::Camouflage, {178, 156, 104}, {90, 100, 62}, {138, 108, 70}, 9)},
      {"island", pattern(Pattern::Camouflage, {128, 120, 72}, {78, 92, 56}, {116, 78, 46}, 11)},
      {"winter", pattern(Pattern::Camouflage, {196, 198, 192}, {92, 98, 74}, {172, 176, 172}, 10)},
      {"steppe", pattern(Pattern::Camouflage, {80, 86, 56}, {150, 130, 84}, {76, 60, 44}, 15)},
      {"duo", pattern(Pattern::Camouflage, {100, 92, 64}, {54, 54, 46}, {54, 54, 46}, 16)},
      {"desert", pattern(Pattern::Camouflage, {172, 148, 106}, {104, 122, 126}, {72, 80, 80}, 17)},
      {"blots", pattern(Pattern::Camouflage, {112, 98, 72}, {48, 48, 42}, {112, 98, 72}, 8)},
      {"polish", pattern(Pattern::Camouflage, {158, 142, 100}, {78, 88, 60}, {96, 72, 50}, 18)},
      {"slate", pattern(Pattern::Camouflage, {104, 118, 126}, {148, 122, 76}, {84, 98, 66}, 14)},
      {"burnt", pattern(Pattern::Camouflage, {56, 50, 46}, {76, 60, 50}, {34, 32, 32}, 6)},
      {"french", pattern(Pattern::Camouflage, {92, 108, 70}, {136, 108, 66}, {72, 82, 74}, 13)},
  };
  const auto found = coats.find(name);
  if (found == coats.end()) throw std::runtime_error("tanks have no paint " + name);
  Material m = found->second;
  m.wear = 1.1f;
  m.mud = 11;
  return m;
}

// A box with the gun in its sloping front, for a hull that has no place for one.
void addCasemate(TankHull& hull, const TankPlan& tank) {
  const float middle = tank.length / 2 - tank.turretPlace * tank.length,
              front = middle + tank.turretLength / 2, back = middle - tank.turretLength / 2,
              roof = roofAt(hull, middle).y, wide = hull.tracks.width * 0.44f, slope = 0.45f;
  const float high = tank.height * 0.95f - roof;
  hull.bodies.push_back({{front, roof - 2, wide},
                         {front - high * slope, roof + high, wide * 0.82f},
                         {back + high * 0.1f, roof + high, wide * 0.82f},
                         {back, roof - 2, wide}});
  hull.gun = {Fitting::Gun, roof + high * 0.45f, 0};
}

// The hull in its tank's size, with x forward from the tank's middle.
TankHull hullOf(const TankPlan& tank) {
  TankHull hull = tankHull(tank.hull);
  float roof = 0, guard = 0;
  for (const auto& body : hull.bodies)
    for (const Vector& p : body) roof = std::max(roof, p.y);
  const bool hasGun = hull.gun.y > 0;
  const float nose = tank.length / 2, scale = tank.length / hull.length,
              high = hasGun ? scale  // else the hull leaves room for what stands on it
                            : std::min(scale, tank.height *
                                                  (tank.turret == "deck" ? 0.56f : 0.68f) / roof);
  const auto fit = [&](std::vector<Vector>& points) {
    for (Vector& p : points) p = {nose - p.x * scale, p.y * high, p.z * scale};
  };
  for (auto& body : hull.bodies) fit(body);
  fit(hull.guard);
  fit(hull.skirt);
  for (const Vector& p : hull.guard) guard = std::max(guard, p.y);
  Tracks& t = hull.tracks;
  for (Wheel* wheel : {&t.front, &t.rear}) {
    *wheel = {nose - wheel->x * scale, wheel->y * high, wheel->radius * high};
    wheel->radius = std::min(wheel->radius, guard - wheel->y - 1.5f);  // the track passes below
  }
  t.first = nose - t.first * scale, t.last = nose - t.last * scale;
  t.width *= scale, t.belt *= scale, t.radius *= high;
  for (Fitting& fitting : hull.bow) fitting.y *= high, fitting.z *= scale;
  hull.gun.y *= high, hull.gun.z *= scale;
  if (tank.body == "casemate" && !hasGun) addCasemate(hull, tank);
  return hull;
}

void addFitting(Model& m, const TankHull& hull, const Material& coat, const Fitting& fitting) {
  const Spot spot = onBow(hull, fitting.y, fitting.z);
  m.place(spot.where, 0, 1, spot.lean);
  m.use(coat);
  switch (fitting.kind) {
    case Fitting::Visor:
      m.box({0.2f, 0.2f, 0}, {0.8f, 2, 4});
      m.use(kOpening);
      m.box({0.4f, 0, 0}, {0.7f, 0.5f, 2.8f});
      break;
    case Fitting::Hatch:
      m.box({0.2f, 0, 0}, {0.9f, 4.6f, 5.4f});
      m.use(kOpening);
      for (const float z : {-1.3f, 1.3f}) m.box({0.5f, 1.2f, z}, {0.8f, 0.7f, 1.3f});
      break;
    case Fitting::Gun:
      m.ball({}, {1.3f, 1.5f, 1.5f}, 12);
      m.use(kOpening);
      m.tube({}, {3.4f, -1, 0}, 0.3f, 8);
      break;
    case Fitting::Hood:
      m.ball({-0.6f, 0.6f, 0}, {2.4f, 3, 2.8f}, 14);
      m.use(kOpening);
      m.box({1.5f, 0.6f, 0}, {0.8f, 0.5f, 2});
      break;
    case Fitting::Links:
      m.use(kTrack);
      for (int i = -2; i <= 2; ++i) m.box({0.4f, 0, i * 2.1f}, {0.8f, 1.6f, 1.8f});
      break;
    case Fitting::Lamp:
      m.lathe({0, 0.6f, 0}, {1, 0, 0}, {{0, 0}, {0.9f, 0.4f}, {0.9f, 1.2f}}, 10);
      m.use(metal({214, 206, 170}, 0.9f));
      m.lathe({1.2f, 0.6f, 0}, {1, 0, 0}, {{0.85f, 0}, {0, 0.3f}}, 10);
      break;
  }
  m.place({});
}

void addHull(Model& m, const TankPlan& tank, const TankHull& hull, const Material& coat) {
  const float l = tank.length, w = hull.tracks.width, belt = hull.tracks.belt;
  m.use(coat);
  for (const auto& body : hull.bodies) m.plates(body);
  for (const Fitting& fitting : hull.bow) addFitting(m, hull, coat, fitting);

  std::vector<Vector> guard = hull.guard;
  for (auto p = hull.guard.rbegin(); p != hull.guard.rend(); ++p)
    guard.push_back(*p - Vector{0, 0.4f, 0});
  const float high = hull.guard.back().y, tail = -l * 0.46f;
  const bool isLong = hull.guard.back().x < 0;
  for (const float side : {-1.f, 1.f}) {
    const float z = side * (w - belt) / 2;
    m.use(coat);
    m.prism(guard, z, belt * 1.04f);
    if (!hull.skirt.empty()) m.prism(hull.skirt, side * w / 2, 0.7f, 0.15f);
    m.use(kOpening);
    for (int i = 0; i < hull.chutes; ++i)
      m.box({l * (0.28f - 0.56f * i / (hull.chutes - 1)), high - l * 0.045f, side * (w / 2 + 0.2f)},
            {l * 0.055f, l * 0.035f, 0.5f});
    m.use(coat);
    if (tank.has("skirt"))  // thin plates hung beside the wheels
      for (int i = 0; i < 5; ++i)
        m.box({l * (-0.34f + 0.16f * i), high - l * 0.035f, side * (w / 2 + 0.6f)},
              {l * 0.155f, l * 0.1f, 0.3f});
    m.use(kTrack);  // the cable to be towed by, along the deck's edge
    for (int i = 0; i < 8; ++i) {
      const auto laid = [&](int k) {
        const float x = l * (0.02f - 0.045f * k);
        const Vector roof = roofAt(hull, x);
        return Vector{x, roof.y + 0.25f, side * (roof.z - (k % 8 ? 1 : 2.2f))};
      };
      m.tube(laid(i), laid(i + 1), 0.42f, 7);
    }
    m.use(coat);
    if (isLong) {
      const float y = hull.guard[hull.guard.size() / 2].y;
      m.box({-l * 0.2f, y + 1.3f, z}, {l * 0.13f, 2.4f, belt * 0.8f});
      m.box({l * 0.02f, y + 0.9f, z}, {l * 0.1f, 1.7f, belt * 0.7f});
      m.use(kWood);
      m.tube({l * 0.1f, y + 0.6f, z}, {l * 0.26f, y + 0.6f, z}, 0.28f, 6);
      m.use(kSteel);
      m.box({l * 0.27f, y + 0.5f, z}, {1.8f, 0.35f, 1.3f});
    }
    m.use(coat);
    if (tank.has("drums"))
      for (const float x : {-0.16f, -0.33f}) {
        const Vector p{l * x, roofAt(hull, l * x).y - 1.6f, side * w * 0.44f};
        m.tube(p - Vector{l * 0.065f, 0, 0}, p + Vector{l * 0.065f, 0, 0}, 1.9f, 14);
      }
    m.use(kTrack);
    m.lathe({tail, high, side * w * 0.2f}, {-1, 0.25f, 0}, {{0.9f, -1}, {0.9f, 3}, {0.6f, 3}}, 10);
  }
  m.use(kGrille);
  for (int i = 0; i < 5; ++i) {
    const float x = -l * (0.27f + i * 0.026f);
    m.box({x, roofAt(hull, x).y + 0.05f, 0}, {l * 0.012f, 0.3f, w * 0.36f});
  }
}

}  // namespace

Model tankModel(const TankPlan& tank) {
  const Material paint = coat(tank.paint);
  const TankHull hull = hullOf(tank);
  const float l = tank.length, h = tank.height, w = hull.tracks.width,
              place = l / 2 - tank.turretPlace * l, roof = roofAt(hull, place).y;
  Model m;
  addRunningGear(m, hull.tracks, tank.wheels, paint);
  addHull(m, tank, hull, paint);
  addHullLoad(m, tank, hull, paint);

  if (tank.body == "open") {
    addOpenGun(m, tank, paint, place, roof, w);
  } else if (tank.body == "casemate") {
    m.place(onBow(hull, hull.gun.y, hull.gun.z).where);
    const float size = (roof - hull.gun.y) * 1.1f;
    addMantlet(m, tank, paint, mantlet(tank.turret), {}, size, size * 1.2f);
    addBarrel(m, tank, paint, {1, 0, 0}, tank.barrel);
    m.place({});
    addHatch(m, paint, {place - l * 0.04f, roof, -w * 0.16f}, l * 0.04f, 1.2f);
    addHatch(m, paint, {place - l * 0.04f, roof, w * 0.14f}, l * 0.035f, 0.3f);
  } else {
    struct Small {
      const char* name;
      float x, z;
    };
    float foot = roof;
    for (const auto& [name, x, z] : {Small{"before", 0.3f, 0},
                                     {"pair", 0.3f, 0.25f},
                                     {"pair", 0.3f, -0.25f},
                                     {"behind", -0.33f, 0}}) {
      if (!tank.has(name)) continue;
      TankPlan small = tank;
      small.turret = "cylinder", small.calibre = 45, small.barrel = 16, small.extras.clear();
      addTurret(m, small, paint, {x * l, roof - 1, z * w}, roof + h * 0.15f, 12);
      foot = roof + h * 0.1f;  // the great turret fires over the small ones
    }
    m.use(paint);
    m.tube({place, roof - 1, 0}, {place, foot, 0}, tank.turretLength * 0.46f, 28);
    Model turret;
    addTurret(turret, tank, paint, {0, foot, 0}, h, tank.turretLength);
    if (tank.has("wreck")) {  // blown out of its ring
      m.use(kOpening);
      m.tube({place, foot, 0}, {place, foot + 0.3f, 0}, tank.turretLength * 0.4f, 28);
      m.join(turret, {place - 5, 1.8f, w * 0.14f}, tank.aim + 24, 1, -11);
    } else {
      m.join(turret, {place, 0, 0}, tank.aim);
    }
    if (tank.has("hullgun")) {
      m.place(onBow(hull, roof * 0.8f, w * 0.29f).where);
      m.use(paint);
      m.lathe({-2, -roof * 0.2f, 0}, {0, 1, 0},
              {{w * 0.15f, 0},
               {w * 0.17f, 2},
               {w * 0.17f, roof * 0.34f},
               {w * 0.13f, roof * 0.4f},
               {0, roof * 0.4f}},
              20);
      addBarrel(m, tank, paint, {w * 0.15f - 1, 0, 0}, 23);
      m.place({});
    }
    if (tank.has("rockets")) {
      m.use(paint);
      const float low = h * 0.99f, rise = h * 0.05f;
      for (const float side :
           {-1.f, 1.f}) {  // a frame on the turret's sides, and an arm to its gun
        const float z = side * tank.turretLength * 0.4f;
        m.tube({place - 2, h * 0.72f, z}, {place - 2, low, z}, 0.7f, 8);
        m.tube({place + 4, h * 0.72f, z}, {place - 2, low, z}, 0.5f, 8);
        m.tube({place + 10, h * 0.76f, side * 1.4f}, {place + 10, low + rise, side * 1.4f}, 0.4f,
               8);
      }
      for (const float x : {-6.f, 8.f})
        m.box({place + x, low + rise * (x + 10) / 22, 0}, {1.2f, 0.8f, 21});
      for (int i = 0; i < 10; ++i)
        for (int j = 0; j < 3; ++j) {
          const float y = low + 1.2f + j * 1.9f, z = (i - 4.5f) * 2;
          m.use(paint);
          m.tube({place - 10, y, z}, {place + 12, y + rise, z}, 0.86f, 10);
          m.use(kOpening);
          m.lathe({place + 12.03f, y + rise, z}, {1, 0, 0}, {{0.62f, 0}, {0, 0}}, 10);
        }
    }
  }
  return m;
}
