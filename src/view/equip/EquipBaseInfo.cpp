#include "view/equip/EquipBaseInfo.h"

#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/garage/Equipment.h"
#include "utils/AwardUtils.h"
#include "utils/ColorMapUtil.h"
#include "utils/NumberText.h"
#include "view/style/Type.h"
#include "widget/Amount.h"

namespace {
constexpr float kDescriptionTop = -252, kDescriptionWidth = 440;
constexpr Color kShort{255, 92, 72, 255};
}  // namespace

void showEquip(Node& layout, const OwnedEquip& piece) {
  const auto& kind = tables().of<EquipKind>().at(piece.kind);
  const AwardLook look = lookOf({1, AwardType::Equip, int(piece.kind)});
  auto& name = layout.find<Text>("equipName");
  name.setMaxWidth(330);
  name.setText(look.name);
  name.setTextColor(colorOf(look.quality));
  layout.find<Sprite>("equipBg").setPicture(look.frame);
  layout.find<Sprite>("equipIcon").setPicture(look.picture);
  layout.find<Text>("part").setText(nameOf(kind.part));
  layout.find<Text>("level").setText(std::to_string(piece.level));
  layout.find<Text>("init_property").setText(gainText(attributeOf(kind.part), kind.initial));
  layout.find<Text>("property")
      .setText(gainText(attributeOf(kind.part), kind.amountAt(piece.level)));
}

EquipBaseInfo::EquipBaseInfo(const OwnedEquip& piece) : BaseItem("view/equip/EquipBaseInfo") {
  type::onPanel(layout());
  showEquip(*this, piece);

  const EquipLevel* next = nextLevel(tables(), piece);
  const int64_t silver = user().amount(AwardType::Silver);
  auto& cost = find<Text>("cost");
  cost.setText(next ? shortNumber(next->base) : "已满级");
  if (next && next->base > silver) cost.setTextColor(kShort);
  showAmount(find<Text>("silver"), silver);

  const Text& title = find<Text>("descTitle");
  auto& description = make<Text>(tables().of<EquipKind>().at(piece.kind).description);
  description.setName("description");
  TextStyle style = title.style();
  style.color = {};
  description.setStyle(style);
  description.setMaxWidth(0);
  description.setBox(Size{kDescriptionWidth, 50});
  description.setAnchor({0, 1});
  description.setPosition({title.position().x, kDescriptionTop});
  height_ = 50 - kDescriptionTop;
}
