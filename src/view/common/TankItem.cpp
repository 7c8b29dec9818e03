#include "view/common/TankItem.h"

#include "manager/Game.h"
#include "rules/TankModel.h"
#include "utils/AwardUtils.h"

TankItem::TankItem(TankId tank, bool fragment) : BaseItem("view/common/TankItem") {
  showTankItem(layout(), tank, fragment);
}

void showTankItem(Node& card, TankId tank, bool fragment) {
  const AwardLook look = lookOf({1, AwardType::Tank, int(tank)});
  card.find<ImageView>("fatherSprite").setPicture(look.frame);
  card.find<Sprite>("childSprite").setPicture(look.picture);
  card.find("tank_fragment").setVisible(fragment);
  auto& name = card.find<Text>("name");
  name.setMaxWidth(190);
  name.setText(look.name);
}

void showTankItem2(Node& card, TankId tank, bool obtained) {
  showTankItem(card.find("Tank"), tank);
  card.find("AlreadyGet").setVisible(obtained);
  const auto& model = tables().of<TankModel>().at(tank);
  card.find<Text>("Attribute")
      .setText(std::string(nameOf(model.catalogueType)) + " +" +
               amountText(model.catalogueType, model.catalogueAmount));
  // Both are designed on one line; the name moves into the frame.
  Node& name = card.find("Tank/name");
  name.setPosition({name.position().x, 14});
}

void showTankItem3(Node& card, TankId tank, bool obtained, bool advanced) {
  showTankItem(card.find("Tank"), tank);
  card.find("AlreadyGet").setVisible(obtained);
  card.find("Info").setVisible(advanced);
}
