#include "view/garage/GarageTankCell.h"

#include "manager/Game.h"
#include "model/GarageModel.h"
#include "rules/Holdings.h"
#include "rules/TankModel.h"
#include "utils/AwardUtils.h"

GarageTankCell::GarageTankCell(TankId tank)
    : BaseItem("view/garage/GarageTankCell"), face_(find<Widget>("bg")) {
  setSize(cell);
  const AwardLook look = lookOf({1, AwardType::Tank, int(tank)});
  const OwnedTank& state = user().get<Garage>().tanks.at(tank);
  find<ImageView>("bg").setPicture(look.frame);
  find<Sprite>("tankImg").setPicture(look.picture);
  find<Text>("tankLevel").setText("LV." + std::to_string(state.level));
  auto& name = find<Text>("tankName");
  name.setMaxWidth(state.reforms > 0 ? 112 : 170);
  name.setText(look.name);
  find("redDot").setVisible(false);
  find("reform_bg").setVisible(state.reforms > 0);
  find<Text>("reform_num").setText(std::to_string(state.reforms));
  select(false);
}

void GarageTankCell::select(bool selected) {
  find("light").setVisible(selected);
}

void GarageTankCell::mark(std::string_view word) {
  auto& text = layout().make<Text>(word, 18);
  text.setName("mark");
  TextStyle style = find<Text>("tankLevel").style();
  style.color = {120, 230, 90, 255};
  text.setStyle(style);
  text.setAnchor({1, 0});
  text.setPosition({find("tankName").position().x, find("tankLevel").position().y});
}
