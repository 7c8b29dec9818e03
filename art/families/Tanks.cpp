// The tanks. Their measures come from the game's own table (res/data/tank.json), their manner from
// art/tanks.txt.
#include <simdjson.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <map>
#include <sstream>

#include "model/Scene.h"
#include "model/Vehicles.h"

namespace {

// What an army paints on its turrets.
struct Sign {
  Mark shape;
  Colour colour, edge;
};
const std::map<std::string, Sign> kSigns = {
    {"苏联", {Mark::Star, {176, 34, 26}, {220, 214, 196}}},
    {"中国", {Mark::Star, {176, 34, 26}, {220, 214, 196}}},
    {"美国", {Mark::Star, {214, 210, 196}, {214, 210, 196}}},
    {"英国", {Mark::Star, {214, 210, 196}, {214, 210, 196}}},
    {"加拿大", {Mark::Star, {214, 210, 196}, {214, 210, 196}}},
    {"德国", {Mark::Cross, {26, 26, 28}, {214, 210, 196}}},
};

// Paints it on the middle of the turret's sides.
void addSign(Model& m, const TankPlan& tank, const std::string& nation) {
  const auto sign = kSigns.find(nation);
  if (sign == kSigns.end()) return;
  const float middle = tank.length / 2 - tank.turretPlace * tank.length;
  for (Material& coat : m.materials) {
    if (coat.mud == 0) continue;
    coat.mark = sign->second.shape;
    const float up = tank.turret == "deck" ? 0.5f : 0.79f;  // there the hull must do
    coat.markAt = {middle - tank.turretLength * 0.06f, tank.height * up, tank.height * 0.1f};
    coat.markColour = light(sign->second.colour);
    coat.markEdge = light(sign->second.edge);
  }
}

constexpr int kBattleWidth = 200, kBattleHeight = 136;
// How far turrets turn there, towards what is further up or down on the screen. A wider picture
// holds the gun then.
constexpr int kAimedWidth = 240;
constexpr float kUp = -20, kDown = 20;

struct Shown {
  TankPlan tank;
  Scene scene;
};

Shown showTank(const Words& words) {
  Shown shown{TankPlan(words), {}};
  TankPlan& tank = shown.tank;
  Scene& scene = shown.scene;
  const std::string& view = words.at(13);
  if (view == "front") tank.extras += "+aerial";
  const bool isWreck = view == "wreck";
  if (isWreck) {  // what hung on it has burnt
    tank.extras = std::string("wreck") + (tank.has("brake") ? "+brake" : "");
    tank.paint = "burnt";
  }
  const float l = tank.length;
  // A long gun is turned towards the viewer, with its turret if it has one, so that the hull stays
  // large.
  const float ahead = std::clamp(tank.barrel - tank.turretPlace * l, 0.f, 40.f);
  const bool hasTurret = tank.body == "turret";
  const float turn = 58 - ahead * (hasTurret ? 0.2f : 0.45f);
  if (hasTurret) tank.aim = ahead * (view == "right" ? -0.6f : 0.6f);
  scene.model = tankModel(tank);
  scene.isFitted = true;
  scene.leastSpan = 32 + l * 0.76f;  // a light tank looks its size
  scene.camera.turn = view == "right" ? turn : view == "front" ? -turn * 0.8f : -turn;
  scene.camera.tilt = view == "front" ? 11 : 22;
  scene.camera.distance = l * (view == "front" ? 2.1f : 3);  // from close by it looks heavy
  if (view == "up" || view == "down") {
    scene.camera = fitted(scene.model, scene.camera, kBattleWidth, kBattleHeight);
    scene.camera.span = std::max(scene.camera.span, scene.leastSpan) * kAimedWidth / kBattleWidth;
    scene.isFitted = false;  // the hull stays where it is
    tank.aim += view == "up" ? kUp : kDown;
    scene.model = tankModel(tank);
  }
  if (!isWreck) addSign(scene.model, tank, words.at(12));
  return shown;
}

Scene buildTank(const Words& words) {
  Scene scene = showTank(words).scene;
  Model& m = scene.model;
  const float l = TankPlan(words).length;
  m.use(shadowGround());
  const float far = l * 1.35f;  // a corner behind the eye would take the ground away
  m.quad({-far, -0.4f, -far}, {-far, -0.4f, far}, {far, -0.4f, far}, {far, -0.4f, -far});
  scene.setting.sun = {2.3f, 2, 1.5f};
  scene.setting.sunFrom = {-0.5f, 0.95f, 0.62f};
  scene.setting.skyLight = {0.32f, 0.4f, 0.54f};
  scene.setting.groundLight = {0.15f, 0.12f, 0.08f};
  scene.setting.exposure = 1.05f;
  return scene;
}
const SceneKind tankScene("tank", buildTank);

// All tanks as calls of the scene, by id.
const std::map<int, std::string>& plans() {
  static const auto all = [] {
    std::map<int, std::string> manners;
    std::istringstream in(source("tanks.txt"));
    for (std::string line; std::getline(in, line);)
      if (!line.empty() && line[0] != '#')
        manners[std::stoi(line)] = line.substr(line.find(' ') + 1);
    std::map<int, std::string> result;
    simdjson::dom::parser parser;
    const std::string text = source("../res/data/tank.json");
    for (const auto& [key, tank] : parser.parse(text).get_object()) {
      const int id = int(int64_t(tank["id"]));
      std::istringstream manner(manners.count(id) ? manners[id] : "t34 t34 green -");
      std::string hull, turret, paint, extras;
      if (!(manner >> hull >> turret >> paint >> extras))
        throw std::runtime_error("tanks.txt: bad line of tank " + std::to_string(id));
      std::ostringstream call;
      call << "tank " << std::string_view(tank["body"]) << ' ' << hull << ' ' << turret << ' '
           << paint << ' ' << extras;
      for (const char* field : {"hull_length", "height", "wheels", "turret_place", "turret_length",
                                "calibre", "barrel"})
        call << ' ' << double(tank[field]);
      call << ' ' << std::string_view(tank["nation"]);
      result[id] = call.str();
    }
    return result;
  }();
  return all;
}

// A tank by its id, seen from the left or right, with its gun turned, or as a wreck: tank 50 left
std::string drawTank(const Picture& p) {
  const auto plan = plans().find(std::stoi(p.argument(0)));
  if (plan == plans().end()) throw std::runtime_error("there is no tank " + p.argument(0));
  const double w = p.width, h = p.height;
  return modelled(plan->second + " " + p.argument(1, "left"), {0, 0, w, h});
}

// Where the gun ends: what reaches furthest the way it points.
Vector muzzleOf(const Model& model, const TankPlan& tank) {
  const float aim = tank.aim * 0.0174533f, pivot = tank.length * (0.5f - tank.turretPlace);
  const Vector ahead{std::cos(aim), 0, -std::sin(aim)}, aside{std::sin(aim), 0, std::cos(aim)};
  Vector muzzle;
  float furthest = 0;
  for (const Triangle& triangle : model.triangles)
    for (const Vector& p : triangle.corner) {
      const Vector way = p - Vector{pivot, 0, 0};
      const float reach = dot(way, ahead) + 0.7f * p.y;  // a mortar points to the sky
      if (std::fabs(dot(way, aside)) > 2.5f || p.y < tank.height * 0.45f || reach < furthest)
        continue;
      furthest = reach;
      muzzle = p;
    }
  return muzzle;
}

std::string markTank(const Picture& p) {
  if (p.width != kBattleWidth && p.width != kAimedWidth) return "";
  std::istringstream in(plans().at(std::stoi(p.argument(0))) + " " + p.argument(1, "left"));
  Words words;
  for (std::string word; in >> word;) words.push_back(word);
  words.erase(words.begin());  // the scene's own name
  const auto [tank, scene] = showTank(words);
  Camera camera = scene.camera;
  if (scene.isFitted) {
    camera = fitted(scene.model, camera, p.width, p.height);
    camera.span = std::max(camera.span, scene.leastSpan);
  }
  const float turn = camera.turn * 0.0174533f, tilt = camera.tilt * 0.0174533f;
  const Vector back{std::cos(turn) * std::cos(tilt), std::sin(tilt),
                    std::sin(turn) * std::cos(tilt)};
  const Vector right = unit(cross(back * -1, {0, 1, 0})), up = cross(right, back * -1);
  const Vector way = muzzleOf(scene.model, tank) - camera.target;
  const float pixels =
      float(p.width) / camera.span * camera.distance / (camera.distance - dot(way, back));
  return std::to_string(int(p.width / 2.f + dot(way, right) * pixels)) + ' ' +
         std::to_string(int(p.height / 2.f - dot(way, up) * pixels));
}
const Family tank("tank", drawTank, markTank);

}  // namespace
