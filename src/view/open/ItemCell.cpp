#include "view/open/ItemCell.h"

#include "rules/Unlocks.h"
#include "view/style/Type.h"

ItemCell::ItemCell(const Unlock& unlock) : BaseItem("view/open/ItemCell") {
  type::onPanel(layout());
  Node& cell = find("cell");
  setSize(cell.size());
  find<Sprite>("icon").setPicture(unlock.picture());
  cell.find<Text>("name").setText(unlock.name);
  find<Text>("levelopen").setText(std::to_string(unlock.level) + "级开启");
  auto& text = find<Text>("des");
  text.setText(unlock.introduction);
  text.setMaxWidth(cell.size().width - text.position().x - 8);
}
