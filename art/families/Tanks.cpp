// The tanks. Their measures come from the game's own table (res/data/tank.json), their manner from
// art/tanks.txt.
#include <simdjson.h>

#include <algorithm>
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

Scene buildTank(const Words& words) {
  TankPlan tank(words);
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
  Scene scene;
  scene.model = tankModel(tank);
  Model& m = scene.model;
  if (!isWreck) addSign(m, tank, words.at(12));
  scene.isFitted = true;
  scene.leastSpan = 32 + l * 0.76f;  // a light tank looks its size
  scene.camera.turn = view == "left" || isWreck ? -turn : view == "right" ? turn : -turn * 0.8f;
  scene.camera.tilt = view == "front" ? 11 : 22;
  scene.camera.distance = l * (view == "front" ? 2.1f : 3);  // from close by it looks heavy
  m.use(shadowGround());
  m.quad({-l * 2, -0.4f, -l * 2}, {-l * 2, -0.4f, l * 2}, {l * 2, -0.4f, l * 2},
         {l * 2, -0.4f, -l * 2});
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

// A tank by its id, seen from the left or right, or as a wreck: tank 50 left
std::string drawTank(const Picture& p) {
  const auto plan = plans().find(std::stoi(p.argument(0)));
  if (plan == plans().end()) throw std::runtime_error("there is no tank " + p.argument(0));
  const double w = p.width, h = p.height;
  return modelled(plan->second + " " + p.argument(1, "left"), {0, 0, w, h});
}
const Family tank("tank", drawTank);

}  // namespace
