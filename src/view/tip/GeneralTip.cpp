#include "view/tip/GeneralTip.h"

#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/Items.h"
#include "utils/AwardUtils.h"
#include "utils/ColorMapUtil.h"
#include "view/common/AwardItem.h"
#include "view/common/ItemContentView.h"

GeneralTip::GeneralTip(const AwardEntry& award) : BaseDialog("view/tip/GeneralTip") {
  const AwardLook view = lookOf(award);
  auto& name = layout().find<Text>("name");
  name.setText(view.name);
  name.setTextColor(colorOf(view.quality));
  layout().find<Text>("intro").setText(descriptionOf(award));

  // One of a resource: silver that grows with the commander's level has an id.
  const AwardEntry one{1, award.type, isResource(award.type) ? 0 : award.id};
  auto& icon = layout().find("panel").make<AwardItem>(one);
  icon.setTouchable(false);
  icon.setPosition({80, 88});
  if (award.type == AwardType::Item) {
    Node& panel = layout().find("panel");
    auto& content =
        panel.make<ItemContentView>(tables().of<ItemModel>().at(ItemId{award.id}), 440.f);
    content.setPosition({panel.size().width / 2, 10});
  }
  useFrame(5);
  closeAnywhere();
}
