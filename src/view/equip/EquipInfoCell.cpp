#include "view/equip/EquipInfoCell.h"

#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/TankModel.h"
#include "rules/garage/Equipment.h"
#include "utils/AwardUtils.h"
#include "utils/ColorMapUtil.h"
#include "view/style/Type.h"

EquipInfoCell::EquipInfoCell(EquipId kind)
    : BaseItem("view/equip/EquipInfoCell"), face_(find<Widget>("bg")) {
  setSize(cell);
  const AwardLook look = lookOf({1, AwardType::Equip, int(kind)});
  find<Sprite>("equipBg").setPicture(look.frame);
  find<Sprite>("equipIcon").setPicture(look.picture);
  type::onPanel(layout());
  auto& name = find<Text>("equipName");
  name.setStyle(type::name());
  name.setMaxWidth(325);
  name.setText(look.name);
  name.setTextColor(colorOf(look.quality));
  find<Text>("tankName").setMaxWidth(260);
  select(false);
}

EquipInfoCell::EquipInfoCell(const OwnedEquip& piece) : EquipInfoCell(piece.kind) {
  find<Text>("level").setText(std::to_string(piece.level));
  const bool worn = piece.tank != TankId{};
  find("mark").setVisible(worn);
  find("tankName").setVisible(worn);
  if (worn) {
    find<Text>("tankName").setText(tables().of<TankModel>().at(piece.tank).name);
  } else {
    find<Text>("desc").setText("未装备");
  }
}

EquipInfoCell::EquipInfoCell(EquipId fragment, int64_t count) : EquipInfoCell(fragment) {
  const int64_t needed = fragmentsFor(tables().of<EquipKind>().at(fragment).quality);
  find<Text>("levelTitle").setText("碎片：");
  find<Text>("level").setText(std::to_string(count) + "/" + std::to_string(needed));
  find<Text>("desc").setText(count >= needed ? "可以合成" : "集齐后可合成");
  find("tankName").setVisible(false);
  find("mark").setVisible(false);
  auto& mark = find("equipBg").make<Sprite>("Resources/equip/suipian2.png");
  mark.setPosition({24, 92});
  mark.setScale(0.7f);
}

void EquipInfoCell::select(bool selected) {
  find("lightSprite").setVisible(selected);
}
