#include "view/training/TankInfoCell.h"

#include <algorithm>

#include "manager/Game.h"
#include "rules/garage/Training.h"
#include "utils/AwardUtils.h"

TankInfoCell::TankInfoCell(TankId tank, bool selected) : BaseItem("view/training/TankInfoCell") {
  const auto& garage = user().get<Garage>();
  const auto& places = garage.formation;
  const OwnedTank& state = garage.tanks.at(tank);
  const AwardLook look = lookOf({1, AwardType::Tank, int(tank)});
  find<Sprite>("bgQuality").setPicture(look.frame);
  find<ImageView>("tankImage").setPicture(look.picture);
  find<Text>("tankLevel").setText("LV." + std::to_string(state.level));
  auto& name = find<Text>("tankName");
  name.setMaxWidth(state.reforms > 0 ? 112 : 160);
  name.setText(look.name);
  find("lightSprite").setVisible(selected);
  find("trainStatus").setVisible(slotOf(user().player(), tank));
  find("battleSprite").setVisible(std::find(places.begin(), places.end(), tank) != places.end());
  find("reform_bg").setVisible(state.reforms > 0);
  find<Text>("reform_num").setText(std::to_string(state.reforms));
}
