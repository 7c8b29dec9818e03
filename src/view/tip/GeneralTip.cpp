#include "view/tip/GeneralTip.h"

#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/Alloy.h"
#include "rules/Items.h"
#include "rules/SoulKind.h"
#include "rules/Texts.h"
#include "utils/AwardUtils.h"
#include "utils/ColorMapUtil.h"
#include "view/common/AwardItem.h"
#include "view/common/ItemContentView.h"

namespace {

std::string descriptionOf(const AwardEntry& award) {
  switch (award.type) {
    case AwardType::Item:
      return tables().of<ItemModel>().at(ItemId{award.id}).description;
    case AwardType::AttackAlloy:
    case AwardType::DefenceAlloy:
    case AwardType::HpAlloy: {
      const auto& alloy = tables().of<Alloy>().at(Alloy::key(award.type, award.id));
      return "镶嵌在装备上，" + gainText(Alloy::attribute(award.type), alloy.amount);
    }
    case AwardType::WarSoul: {
      const auto& soul = tables().of<SoulKind>().at(award.id);
      return "注入战车后，" + gainText(soul.type, soul.amount);
    }
    default:
      return clientText(tables(), 70101 + static_cast<int>(award.type));
  }
}

}  // namespace

GeneralTip::GeneralTip(const AwardEntry& award) : BaseDialog("view/tip/GeneralTip") {
  const AwardLook view = lookOf(award);
  auto& name = layout().find<Text>("name");
  name.setText(view.name);
  name.setTextColor(colorOf(view.quality));
  layout().find<Text>("intro").setText(descriptionOf(award));

  auto& icon = layout().find("panel").make<AwardItem>(AwardEntry{1, award.type, award.id});
  icon.setTouchable(false);
  icon.setPosition({80, 88});
  if (award.type == AwardType::Item) {
    Node& panel = layout().find("panel");
    auto& content =
        panel.make<ItemContentView>(tables().of<ItemModel>().at(ItemId{award.id}), 440.f);
    content.setPosition({panel.size().width / 2, 10});
  }
  useFrame(5);
  closeOutside();
}
