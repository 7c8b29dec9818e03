// Mines as they stand on the ground of a screen, with their shadows: mine gallery steel
#include <stdexcept>

#include "model/Mines.h"
#include "model/Scene.h"

namespace {

// mine gallery|shaft|pit|works COLOUR
Scene buildMine(const Words& words) {
  Scene scene;
  Model& m = scene.model;
  const std::string& kind = words.at(0);
  const Colour ore = colour(words.at(1));
  const bool isWide = kind == "works";
  if (kind == "gallery") {
    addGallery(m, {}, ore);
  } else if (kind == "shaft") {
    addShaft(m, {1.9f, 0, 0}, ore);
  } else if (kind == "pit") {
    addPit(m, {}, ore);
  } else if (isWide) {
    addShaft(m, {-11, 0, 0}, ore);
    addGallery(m, {2, 0, 0}, ore);
    addPit(m, {17, 0, 0}, ore);
  } else {
    throw std::runtime_error("there is no mine " + kind);
  }
  m.use(shadowGround());
  m.quad({-80, 0, -60}, {-80, 0, 60}, {80, 0, 60}, {80, 0, -60});
  scene.camera = {{0, isWide ? 4.9f : 1.6f, 0}, 90, 30, 0, isWide ? 60.f : 27.5f};
  Setting& s = scene.setting;
  s.sun = {2, 1.6f, 1.15f};
  s.sunFrom = {-0.75f, 0.95f, 0.35f};
  s.skyLight = {0.4f, 0.43f, 0.5f};
  s.besideDark = 0;
  return scene;
}
const SceneKind mineScene("mine", buildMine);

const Family mine("mine", [](const Picture& p) {
  return modelled("mine " + p.argument(0) + " " + p.argument(1),
                  {0, 0, double(p.width), double(p.height)});
});

}  // namespace
