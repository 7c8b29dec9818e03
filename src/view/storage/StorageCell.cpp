#include "view/storage/StorageCell.h"

#include "utils/AwardUtils.h"
#include "utils/ColorMapUtil.h"
#include "view/common/AwardItem.h"
#include "view/style/Type.h"

StorageCell::StorageCell(const AwardEntry& thing, const std::string& count,
                         const std::string& description)
    : BaseItem("view/storage/StorageCell") {
  const AwardLook look = lookOf(thing);
  type::onPanel(layout());
  auto& name = find<Text>("goodsName");
  name.setStyle(type::name());
  name.setMaxWidth(222);
  name.setText(look.name);
  name.setTextColor(colorOf(look.quality));
  find<Text>("num").setText("数量：" + count);
  find<Text>("des").setMaxLines(3);  // the tip holds the rest
  find<Text>("des").setText(description);
  // The same frame and picture as in the design, and a tip of what it is.
  Node& frame = find("iconBG");
  frame.setVisible(false);
  make<AwardItem>(AwardEntry{1, thing.type, thing.id}).setPosition(frame.position());
}
