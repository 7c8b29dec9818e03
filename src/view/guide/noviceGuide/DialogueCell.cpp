#include "view/guide/noviceGuide/DialogueCell.h"
#include "view/style/Type.h"

#include <algorithm>

namespace {

constexpr Rect kLine{30, 24, 424, 104};  // clear of the plate and the mark
constexpr float kPlateMargin = 16;

}  // namespace

DialogueCell::DialogueCell()
    : BaseItem("view/guide/noviceGuide/DialogueCell"), line_(find("wordLayout").make<Text>()) {
  TextStyle style = type::text(ink::kCream);
  style.size = 26;  // it is what the player has come for
  line_.setStyle(style);
  line_.setAnchor({0, 0});
  line_.setPosition({kLine.x, kLine.y});
  line_.setBox(Size{kLine.width, kLine.height});
  line_.setAlign(Align::Start, Align::Center);
}

void DialogueCell::show(const std::string& speaker, const std::string& line) {
  line_.setText(line);
  auto& name = find<Text>("nameTxt");
  name.setText(speaker);
  // The longest names are wider than the plate.
  auto& plate = find<Sprite>("nameBg");
  const Size size = plate.size();
  const float width = std::max(size.width, name.size().width + 2 * kPlateMargin);
  plate.setSize({width, size.height});
  plate.setPosition({plate.position().x - (width - size.width) / 2, plate.position().y});
  name.setPosition({width / 2, size.height / 2});
}
