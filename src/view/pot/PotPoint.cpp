#include "view/pot/PotPoint.h"

#include "engine/Button.h"
#include "engine/Ticker.h"
#include "view/common/AwardItem.h"

PotPoint::PotPoint(Node& pot, std::function<void()> open) : pot_(pot) {
  pot.find<Button>("close").onClick(std::move(open));
  close();
}

void PotPoint::close() {
  pot_.find("open").setVisible(false);
  pot_.find("close").setVisible(true);
  pot_.find("itemContainer").removeChildren();
}

void PotPoint::open(const AwardList& award) {
  pot_.find("open").setVisible(true);
  pot_.find("close").setVisible(false);
  Node& place = pot_.find("itemContainer");
  if (award.empty()) return;
  place.setZ(1);  // its name lies over the pot
  auto& item = place.make<AwardItem>(award.front(), true);
  item.setTouchable(false);  // a tap anywhere ends the meal
  item.keep(ticker().animate(0.4f, [&item](float t) {
    item.setScale(easeOutBack(t));
    item.setPosition({0, -100 * (1 - easeOut(t))});
  }));
}
