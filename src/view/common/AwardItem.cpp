#include "view/common/AwardItem.h"

#include <algorithm>

#include "engine/Sprite.h"
#include "engine/Text.h"
#include "utils/AwardUtils.h"
#include "utils/NumberText.h"
#include "utils/TipUtil.h"
#include "view/style/Type.h"

namespace {

constexpr float kWidest = 150;

// As large as fits into that box.
void fitInto(Node& node, float width, float height) {
  node.setScale(std::min(width / node.size().width, height / node.size().height));
}

}  // namespace

AwardItem::AwardItem(const AwardEntry& award, bool named) : Widget("award") {
  onClick([award] { openTip(award); });
  const AwardLook look = lookOf(award);
  auto& frame = make<Sprite>(look.frame);
  fitInto(frame, kWidest, height);
  const Size size{frame.size().width * frame.scale().x, frame.size().height * frame.scale().y};
  setAnchor({0.5f, 0.5f});
  setSize(size);
  const Vec2 middle{size.width / 2, size.height / 2};
  frame.setPosition(middle);

  auto& picture = make<Sprite>(look.picture);
  fitInto(picture, size.width - 14, size.height - 14);
  picture.setPosition(middle);
  if (award.type == AwardType::Crew) frame.setZ(1);  // a portrait stands behind its frame

  if (award.type == AwardType::EquipFragment) {
    auto& mark = make<Sprite>("Resources/equip/suipian2.png");
    mark.setPosition({20, size.height - 20});
    mark.setScale(0.6f);
  }

  auto& count = make<Text>();
  count.setName("num");
  count.setStyle(type::onPicture(type::small()));
  count.setText(shortNumber(look.count));
  count.setAnchor({1, 0});
  count.setPosition({size.width - 10, 5});
  count.setZ(2);
  count.setVisible(look.count != 1);
  if (named) {
    auto& name = make<Text>();
    name.setName("name");
    name.setStyle(type::small());
    name.setText(look.name);
    const float lineHeight = name.size().height;
    name.setPosition({middle.x, middle.y - (height + nameHeight) / 2});
    name.setAlign(Align::Center, Align::Center);
    // A long name takes a line for the set and one for the piece: "先锋·APDS脱壳穿甲弹".
    constexpr std::string_view kDot = "·";
    if (const size_t dot = look.name.find(kDot);
        name.size().width > kWidest && dot != look.name.npos) {
      name.setText(std::string(look.name).replace(dot, kDot.size(), "\n"));
    } else if (constexpr float kLeastScale = 0.7f; name.size().width * kLeastScale > kWidest) {
      name.setBox(Size{kWidest, 0});  // smaller letters couldn't be read
    }
    if (name.size().height > 1.5f * lineHeight) name.setPosition(name.position() - Vec2{0, 10});
    name.setMaxWidth(kWidest);
  }
}

void AwardItem::keepCountLarge(float scale) {
  constexpr float kMargin = 14;
  Node* count = lookFor("num");
  if (!count) return;
  const float widest = (size().width - kMargin) / count->size().width;
  count->setScale(std::max(1.f, std::min({0.8f / scale, 1.9f, widest})));
}
