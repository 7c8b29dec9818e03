#include "view/equip/AlloyCell.h"

#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/Alloy.h"
#include "utils/AwardUtils.h"
#include "view/equip/AlloyDialog.h"
#include "widget/ViewStack.h"

AlloyCell::AlloyCell(PieceId id, const OwnedEquip& piece) : BaseItem("view/equip/AlloyCell") {
  for (size_t slot = 0; slot < piece.alloys.size(); ++slot) {
    const std::string number = std::to_string(slot + 1);
    const int level = piece.alloys[slot];
    const AwardType kind = alloyOf(slot);
    auto& frame = find<Sprite>("bg_" + number);
    auto& picture = find<Sprite>("alloy_" + number);
    const AwardLook look = lookOf({1, kind, std::max(level, 1)});
    picture.setPicture(look.picture);
    if (level > 0) {
      frame.setPicture(look.frame);
    } else {
      picture.setOpacity(70);
    }
    find("level_bg_" + number).setVisible(level > 0);
    find<Text>("level_" + number).setText(std::to_string(level));
    const int64_t gain =
        level > 0 ? tables().of<Alloy>().at(Alloy::key(kind, level)).amount : int64_t{0};
    find<Text>("att_" + number).setText(gainText(Alloy::attribute(kind), gain));

    auto& area = frame.make<Widget>("change_" + number);
    area.setSize(frame.size());
    area.onClick([id, slot] { openView<AlloyDialog>(id, slot); });
  }
}
