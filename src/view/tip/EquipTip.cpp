#include "view/tip/EquipTip.h"

#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/data/Tables.h"
#include "utils/AwardUtils.h"
#include "utils/ColorMapUtil.h"
#include "view/style/Type.h"

EquipTip::EquipTip(EquipId id, std::optional<int64_t> amount) : BaseDialog("view/tip/EquipTip") {
  type::onPanel(layout());
  const auto& equip = tables().of<EquipKind>().at(id);
  auto& name = layout().find<Text>("equipName");
  name.setText(equip.name);
  name.setTextColor(colorOf(equip.quality));
  name.setMaxWidth(340);
  layout().find<Text>("part").setText(nameOf(equip.part));
  layout()
      .find<Text>("property")
      .setText(gainText(attributeOf(equip.part), amount.value_or(equip.initial)));
  layout().find<Text>("desc").setText(equip.description);

  if (const EquipSuit* suit = tables().of<EquipSuit>().find(equip.suit)) {
    showSuit(*suit);
  } else {
    hideSuit();
  }
  useFrame(5);
  closeAnywhere();
}

void EquipTip::showSuit(const EquipSuit& suit) {
  layout().find<Sprite>("suitTitle").setPicture(suitTitle(suit.id));
  for (size_t i = 0; i < suit.pieces.size(); ++i) {
    const AwardLook piece = lookOf({1, AwardType::Equip, static_cast<int>(suit.pieces[i])});
    const std::string place = std::to_string(i + 1);
    layout().find<Sprite>("suitBg" + place).setPicture(piece.frame);
    layout().find<Sprite>("suit" + place).setPicture(piece.picture);
  }
  for (size_t level = 0; level < suit.bonuses.size(); ++level) {
    const auto& bonuses = suit.bonuses[level];
    const std::string row = "reward_" + std::to_string(level + 1) + "_";
    for (size_t i = 0; i < bonuses.size(); ++i) {
      const std::string name = row + std::to_string(i + 1);
      auto* text = static_cast<Text*>(layout().lookFor(name));
      if (!text) {  // the strongest suit has two bonuses more than there are places
        const auto& above = layout().find<Text>(row + std::to_string(i - 1));
        text = &layout().find("suitLayout").make<Text>();
        text->setName(name);
        text->setStyle(above.style());
        text->setAnchor(above.anchor());
        text->setPosition(above.position() - Vec2{0, 27});
      }
      text->setMaxWidth(145);
      text->setText(gainText(bonuses[i].type, bonuses[i].amount));
    }
  }
}

void EquipTip::hideSuit() {
  for (const char* part : {"taozhuangxian_3", "suitTitle", "suitLayout"}) {
    layout().find(part).setVisible(false);
  }
}
