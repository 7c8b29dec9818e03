#include "view/tip/PassengerTip.h"

#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/data/Tables.h"
#include "rules/garage/CrewKind.h"
#include "utils/AwardUtils.h"
#include "utils/ColorMapUtil.h"
#include "utils/NumberText.h"

PassengerTip::PassengerTip(CrewId id, bool fragment) : BaseDialog("view/tip/PassengerTip") {
  const auto& member = tables().of<CrewKind>().at(id);
  const AwardLook view = lookOf({1, AwardType::Crew, static_cast<int>(id)});
  const auto set = [&](const char* node, const std::string& text) -> Text& {
    auto& label = layout().find<Text>(node);
    label.setText(text);
    return label;
  };
  Text& name = set("name", member.name);
  name.setTextColor(colorOf(member.quality));
  name.setMaxWidth(290);
  set("position", nameOf(member.position));
  set("atk", "+" + std::to_string(member.initial[AttributeType::Attack]));
  set("def", "+" + std::to_string(member.initial[AttributeType::Defence]));
  set("hp", "+" + std::to_string(member.initial[AttributeType::Hp]));
  const auto type = member.catalogueType;
  std::string gain = type == AttributeType::None ? "无" : gainText(type, member.catalogueAmount);
  if (member.position == CrewPosition::Trainee) gain += "\n可提供经验" + shortNumber(member.exp);
  set("info", gain);
  layout().find<ImageView>("passenger").setPicture(view.picture);
  layout().find<Sprite>("rank").setPicture(view.frame);
  layout().find("suipian").setVisible(fragment);
  useFrame(5);
  closeAnywhere();
}
