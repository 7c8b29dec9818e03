#include "view/examine/ShowExamineEquipInfo.h"

#include <algorithm>

#include "engine/ScrollView.h"
#include "manager/Game.h"
#include "rules/EquipKind.h"
#include "utils/AwardUtils.h"
#include "view/equip/AlloyCell.h"
#include "view/equip/EquipBaseInfo.h"
#include "view/style/Type.h"

namespace {
constexpr uint8_t kPale = 120;
constexpr float kRow = 28;  // the height of a line of bonuses
}  // namespace

ShowExamineEquipInfo::ShowExamineEquipInfo(const OwnedEquip& piece,
                                           const std::vector<OwnedEquip>& worn)
    : BaseDialog("view/examine/ShowExamineEquipInfo") {
  type::onPanel(layout());
  showEquip(*this, piece);
  showSuit(tables().of<EquipKind>().at(piece.kind).suit, worn);
  showAlloys(*this, piece);
  useFrame(5);
  useCloseControl();
  closeOutside();
}

// Room for one more line of the suit's bonuses.
void ShowExamineEquipInfo::lowerAlloys() {
  auto& scroll = find<ScrollView>("ScrollView_2");
  find("Node_3").setPosition(find("Node_3").position() - Vec2{0, kRow});
  for (const auto& block : scroll.content().children())
    block->setPosition(block->position() + Vec2{0, kRow});
  scroll.setInnerSize({scroll.innerSize().width, scroll.innerSize().height + kRow});
}

void ShowExamineEquipInfo::showSuit(SuitId id, const std::vector<OwnedEquip>& worn) {
  const EquipSuit* suit = tables().of<EquipSuit>().find(id);
  find("Node_2").setVisible(suit != nullptr);
  if (!suit) return;
  if (suit->bonuses.back().size() > 4) lowerAlloys();
  find<Sprite>("suitTitle").setPicture(suitTitle(id));
  size_t count = 0;
  for (size_t i = 0; i < suit->pieces.size(); ++i) {
    const bool has = std::ranges::find(worn, suit->pieces[i], &OwnedEquip::kind) != worn.end();
    count += has;
    const AwardLook look = lookOf({1, AwardType::Equip, int(suit->pieces[i])});
    const std::string number = std::to_string(i + 1);
    find<Sprite>("suit_bg_" + number).setPicture(look.frame);
    find("suit_bg_" + number).setOpacity(has ? 255 : kPale);
    find<Sprite>("suit_" + number).setPicture(look.picture);
  }
  for (size_t level = 0; level < suit->bonuses.size(); ++level) {
    const std::string row = "reward_" + std::to_string(level + 1);
    const uint8_t opacity = count >= level + 2 ? 255 : kPale;
    find(row).setOpacity(opacity);
    for (size_t i = 0; i < suit->bonuses[level].size(); ++i) {
      auto* text = dynamic_cast<Text*>(lookFor(row + "_" + std::to_string(i + 1)));
      if (!text) {  // the strongest suit has two bonuses more than there are places
        const auto& above = find<Text>(row + "_" + std::to_string(i - 1));
        text = &find("Node_2").make<Text>();
        text->setName(row + "_" + std::to_string(i + 1));
        text->setStyle(above.style());
        text->setAnchor(above.anchor());
        text->setPosition(above.position() - Vec2{0, kRow});
      }
      const auto& [type, amount] = suit->bonuses[level][i];
      text->setMaxWidth(132);
      text->setText(gainText(type, amount));
      text->setOpacity(opacity);
    }
  }
}
