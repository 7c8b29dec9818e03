#include "view/battle/BattleHeader.h"

#include "engine/Pictures.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "rules/battle/FightRecord.h"
#include "utils/HeadPicture.h"

namespace {

constexpr float kNameWidth = 250;
constexpr float kBeyondCanvas = 400;
constexpr float kRim = 2.5f;  // of the officer's frame

std::string portraitOf(const FightSide& side) {
  return side.head > 0 ? headPicture(side.head) : "Resources/battle/enemy_officer.png";
}

}  // namespace

BattleHeader::BattleHeader(const FightSide& left, const FightSide& right)
    : BaseItem("view/battle/BattleHeader") {
  show(left, "leftName", "officer1");
  show(right, "rightName", "officer2");
  for (const char* frame : {"officer1_frame", "officer2_frame"}) {
    Node& officer = find(frame);
    officer.setPosition(officer.position() + Vec2{0, 16});  // clear of the tanks' bars
  }
  // The bars are made for the canvas: on longer screens they go on to the edge.
  for (const char* name : {"leftInfoBar", "rightInfoBar"}) {
    auto& bar = find<Sprite>(name);
    const Size size = bar.size();
    auto& whole = bar.make<ImageView>();
    whole.setPicture(bar.picture()->path);
    whole.setSlice(Rect{8, 0, size.width / 2, size.height});
    whole.setSize({size.width + kBeyondCanvas, size.height});
    whole.setAnchor({1, 0});
    whole.setPosition({size.width, 0});
    whole.setZ(-1);
  }
}

void BattleHeader::show(const FightSide& side, const char* name, const std::string& officer) {
  auto& title = find<Text>(name);
  title.setText("LV." + std::to_string(side.level) + "  " + side.name);
  title.setMaxWidth(kNameWidth);
  auto& portrait = find<Sprite>(officer);
  portrait.setPicture(portraitOf(side));
  // It fills the frame: on snow the gaps that the design leaves would glare.
  const Size frame = find(officer + "_frame").size();
  portrait.setPosition({frame.width / 2, frame.height / 2});
  portrait.setScale(1);
  portrait.setSize({frame.width - 2 * kRim, frame.height - 2 * kRim});
  find<Text>(officer + "_name").setText(side.head > 0 ? "指挥官" : "敌军指挥");
}
