#include "view/common/RedDot.h"

#include "engine/Sprite.h"
#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "rules/RedDotType.h"
#include "view/common/followTime.h"

void addRedDot(Node& spot, const std::string& key) {
  showRedDot(makeRedDot(spot, key), [key] { return isLit(key); });
}

namespace {

Vec2 cornerOf(const Node& control) {
  return {control.size().width - 10, control.size().height - 10};
}

}  // namespace

Node& makeRedDot(Node& spot, const std::string& key) {
  const auto* row = tables().of<RedDotType>().find(key);
  if (!row) return makeRedDot(spot, cornerOf(spot));
  return makeRedDot(spot, Vec2{float(row->place.x), float(row->place.y)});
}

Node& makeRedDot(Node& spot, Vec2 place) {
  auto& badge = spot.make<Sprite>("Resources/common/icon/icon_hd.png");
  badge.setName("redDot");
  badge.setPosition(place);
  badge.setZ(1);
  return badge;
}

void setRedDot(Node& control, bool lit) {
  Node* badge = control.lookFor("redDot");
  if (!badge && lit) {
    badge = &makeRedDot(control, cornerOf(control));
  }
  if (badge) badge->setVisible(lit);
}

void showRedDot(Node& badge, std::function<bool()> lit) {
  const auto show = [&badge, lit = std::move(lit)] { badge.setVisible(lit()); };
  show();
  badge.keep(followTime(show));
}
