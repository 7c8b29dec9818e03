#include "view/garage/TankSelectCell.h"

#include "manager/Game.h"
#include "model/GarageModel.h"
#include "rules/Holdings.h"
#include "rules/garage/TankStrength.h"
#include "utils/AwardUtils.h"
#include "utils/NumberText.h"

TankSelectCell::TankSelectCell(TankId tank, std::function<void()> deploy)
    : BaseItem("view/garage/TankSelectCell") {
  setSize(cell);
  const AwardLook look = lookOf({1, AwardType::Tank, int(tank)});
  const OwnedTank& state = user().get<Garage>().tanks.at(tank);
  find<ImageView>("quality").setPicture(look.frame);
  find<Sprite>("tankIcon").setPicture(look.picture);
  find<Text>("tankName").setText(look.name);
  find<Text>("tankLevel").setText(std::to_string(state.level));
  // By which the rows are sorted, though the design doesn't show it.
  auto& power = find("desBg").make<Text>("战力 " + shortNumber(powerOf(tank)));
  power.setName("power");
  power.setStyle(find<Text>("tankLevel").style());
  power.setAnchor({0, 0});
  power.setPosition(find("tankLevel").position() + Vec2{67, 0});
  find("reform_bg").setVisible(state.reforms > 0);
  find<Text>("reform_num").setText(std::to_string(state.reforms));
  find("fightJapanNode").setVisible(false);

  const int stars = starOf(tables(), tank, state);
  Node& group = find("starGroup");
  const float step = group.find("s2").position().x - group.find("s1").position().x;
  for (int star = 1; star <= 5; ++star) {
    group.find("s" + std::to_string(star)).setVisible(star <= stars);
  }
  // Tanks have up to seven, the design has places for five.
  for (int star = 6; star <= stars; ++star) {
    auto& more = group.make<Sprite>("Resources/common/icon/JDZ_4.png");
    more.setScale(group.find("s1").scale());
    more.setPosition({step * float(star - 1), 0});
  }
  find<Widget>("btn").onClick(std::move(deploy));
}
