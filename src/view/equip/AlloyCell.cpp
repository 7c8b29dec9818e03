#include "view/equip/AlloyCell.h"

#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/garage/Alloy.h"
#include "utils/AwardUtils.h"
#include "view/equip/AlloyDialog.h"
#include "widget/ViewStack.h"

void showAlloys(Node& layout, const OwnedEquip& piece) {
  for (size_t slot = 0; slot < piece.alloys.size(); ++slot) {
    const std::string number = std::to_string(slot + 1);
    const int level = piece.alloys[slot];
    const AwardType kind = alloyOf(slot);
    const AwardLook look = lookOf({1, kind, std::max(level, 1)});
    auto& picture = layout.find<Sprite>("alloy_" + number);
    picture.setPicture(look.picture);
    if (level > 0)
      layout.find<Sprite>("bg_" + number).setPicture(look.frame);
    else
      picture.setOpacity(70);
    layout.find("level_bg_" + number).setVisible(level > 0);
    layout.find<Text>("level_" + number).setText(std::to_string(level));
    const int64_t gain =
        level > 0 ? tables().of<Alloy>().at(Alloy::key(kind, level)).amount : int64_t{0};
    layout.find<Text>("att_" + number).setText(gainText(Alloy::attribute(kind), gain));
  }
}

AlloyCell::AlloyCell(PieceId id, const OwnedEquip& piece) : BaseItem("view/equip/AlloyCell") {
  showAlloys(*this, piece);
  for (size_t slot = 0; slot < piece.alloys.size(); ++slot) {
    const std::string number = std::to_string(slot + 1);
    auto& frame = find("bg_" + number);
    auto& area = frame.make<Widget>("change_" + number);
    area.setSize(frame.size());
    area.onClick([id, slot] { openView<AlloyDialog>(id, slot); });
  }
}
