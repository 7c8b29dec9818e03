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

Scene buildTank(const Words& words) {
  TankPlan tank(words);
  const std::string& view = words.at(12);
  if (view == "front") tank.extras += "+aerial";
  Scene scene;
  scene.model = tankModel(tank);
  Model& m = scene.model;
  const float l = tank.length;
  scene.isFitted = true;
  // A long gun is seen more from the front, so that the tank stays large.
  const float ahead = std::clamp(tank.barrel - tank.turretPlace * l, 0.f, 40.f);
  const float turn = 60 - ahead * 0.42f;
  scene.camera.turn = view == "left" ? -turn : view == "right" ? turn : -turn * 0.8f;
  scene.camera.tilt = view == "front" ? 12 : 20;
  m.use(shadowGround());
  m.quad({-l * 2, -0.4f, -l * 2}, {-l * 2, -0.4f, l * 2}, {l * 2, -0.4f, l * 2},
         {l * 2, -0.4f, -l * 2});
  scene.setting.exposure = 1.2f;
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
      std::istringstream manner(manners.count(id) ? manners[id] : "glacis round green -");
      std::string hull, turret, paint, extras;
      if (!(manner >> hull >> turret >> paint >> extras))
        throw std::runtime_error("tanks.txt: bad line of tank " + std::to_string(id));
      std::ostringstream call;
      call << "tank " << std::string_view(tank["body"]) << ' ' << hull << ' ' << turret << ' '
           << paint << ' ' << extras;
      for (const char* field : {"hull_length", "height", "wheels", "turret_place", "turret_length",
                                "calibre", "barrel"})
        call << ' ' << double(tank[field]);
      result[id] = call.str();
    }
    return result;
  }();
  return all;
}

// A tank by its id, seen from the left or right: tank 50 left
std::string drawTank(const Picture& p) {
  const auto plan = plans().find(std::stoi(p.argument(0)));
  if (plan == plans().end()) throw std::runtime_error("there is no tank " + p.argument(0));
  const double w = p.width, h = p.height;
  return modelled(plan->second + " " + p.argument(1, "left"), {0, 0, w, h});
}
const Family tank("tank", drawTank);

}  // namespace
