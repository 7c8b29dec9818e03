#include "view/storage/StorageCell.h"

#include "utils/AwardUtils.h"
#include "utils/ColorMapUtil.h"
#include "view/common/AwardItem.h"

StorageCell::StorageCell(const AwardEntry& thing, const std::string& count,
                         const std::string& description)
    : BaseItem("view/storage/StorageCell") {
  const AwardLook look = lookOf(thing);
  auto& name = find<Text>("goodsName");
  name.setMaxWidth(222);
  name.setText(look.name);
  name.setTextColor(colorOf(look.quality));
  find<Text>("num").setText("数量：" + count);
  find<Text>("des").setText(description);
  // The same frame and picture as in the design, and a tip of what it is.
  Node& frame = find("iconBG");
  frame.setVisible(false);
  make<AwardItem>(AwardEntry{1, thing.type, thing.id}).setPosition(frame.position());
}
