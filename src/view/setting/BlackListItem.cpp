#include "view/setting/BlackListItem.h"

#include "engine/Text.h"

BlackListItem::BlackListItem(const Blacklist::Blocked& player, std::function<void()> release)
    : BaseItem("view/setting/BlackListItem") {
  auto& name = find<Text>("Name");
  name.setMaxWidth(210);
  name.setText(player.name);
  find<Text>("Level").setText("Lv." + std::to_string(player.level));
  find<Button>("Button_1").onClick(std::move(release));
}
