#include "view/resolve/TankItem.h"

#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/EquipKind.h"
#include "rules/TankModel.h"
#include "rules/garage/TankStrength.h"
#include "utils/AwardUtils.h"
#include "utils/ColorMapUtil.h"
#include "view/common/TankItem.h"

ResolveItem::ResolveItem() : BaseItem("view/resolve/TankItem") {
  setSize(cell);
}

ResolveItem::ResolveItem(TankId tank, const OwnedTank& state) : ResolveItem() {
  const auto& model = tables().of<TankModel>().at(tank);
  showTankItem(find("Tank"), tank);
  show(model.name, model.quality, state.level, starOf(tables(), tank, state), state.reforms);
}

ResolveItem::ResolveItem(const OwnedEquip& piece) : ResolveItem() {
  const auto& kind = tables().of<EquipKind>().at(piece.kind);
  const AwardLook look = lookOf({1, AwardType::Equip, int(piece.kind)});
  auto& frame = find<ImageView>("fatherSprite");
  frame.setPicture(look.frame);
  frame.setSize({113, 113});
  auto& icon = find<Sprite>("childSprite");
  icon.setPicture(look.picture);
  icon.setPosition({56.5f, 56.5f});
  show(kind.name, kind.quality, piece.level, 0, 0);

  const Text& name = find<Text>("Name");
  auto& gain =
      find("Image_1").make<Text>(gainText(attributeOf(kind.part), kind.amountAt(piece.level)), 24);
  gain.setName("gain");
  TextStyle style = gain.style();
  style.outline = name.style().outline;
  gain.setStyle(style);
  gain.setAnchor({0, 0.5f});
  gain.setPosition({name.position().x, find("star1").position().y});
}

void ResolveItem::show(const std::string& title, QualityType quality, int level, int stars,
                       int reforms) {
  find("Tank/name").setVisible(false);
  auto& name = find<Text>("Name");
  name.setMaxWidth(420);
  name.setText(title);
  name.setTextColor(colorOf(quality));
  find<Text>("Level").setText("Lv." + std::to_string(level));
  // In this order they stand from left to right.
  int place = 0;
  for (const char* star : {"star1", "star3", "star2", "star4", "star5", "star6", "star7"}) {
    find(star).setVisible(place++ < stars);
  }
  find("reform_bg").setVisible(reforms > 0);
  find<Text>("reform_num").setText(std::to_string(reforms));
}

void ResolveItem::tick(bool ticked) {
  find("Select").setVisible(ticked);
}

void ResolveItem::onTick(std::function<void()> handler) {
  find<Widget>("Btn_select").onClick(std::move(handler));
}
