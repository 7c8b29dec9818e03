#include "view/common/RedDot.h"

#include "engine/Sprite.h"
#include "engine/Ticker.h"
#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "rules/RedDotType.h"

void addRedDot(Node& spot, const std::string& key) {
  showRedDot(makeRedDot(spot, key), [key] { return isLit(key); });
}

Node& makeRedDot(Node& spot, const std::string& key) {
  const auto place = tables().of<RedDotType>().at(key).place;
  auto& badge = spot.make<Sprite>("Resources/common/icon/icon_hd.png");
  badge.setName("redDot");
  badge.setPosition({float(place.x), float(place.y)});
  badge.setZ(1);
  return badge;
}

void showRedDot(Node& badge, std::function<bool()> lit) {
  const auto show = [&badge, lit = std::move(lit)] { badge.setVisible(lit()); };
  show();
  badge.keep(user().onChange(show));
  badge.keep(ticker().every(10, show));  // time alone finishes many things
}
