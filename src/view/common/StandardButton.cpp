#include "view/common/StandardButton.h"

StandardButton::StandardButton(Skin skin, std::string_view caption, std::function<void()> click)
    : BaseItem(skin == Skin::Blue ? "view/common/Button1" : "view/common/Button2"),
      button_(layout().find<Button>("Button_1")) {
  setCaption(caption);
  button_.onClick(std::move(click));
}

void StandardButton::setCaption(std::string_view caption) {
  auto& text = button_.find<Text>("btn_txt");
  text.setMaxWidth(130);
  text.setText(caption);
}

void orderAnswers(Button& yes, Button& no) {
  yes.setPictures("Resources/common/button/btn_3.png", "Resources/common/button/anniuhong02.png",
                  "Resources/common/button/anniuhui.png");
  no.setPictures("Resources/common/button/btn_4.png", "Resources/common/button/anniulan02.png",
                 "Resources/common/button/anniuhui.png");
  if (yes.position().x > no.position().x) return;
  const Vec2 right = no.position();
  no.setPosition(yes.position());
  yes.setPosition(right);
}

namespace {

StandardButton& put(Node& spot, StandardButton::Skin skin, std::string_view caption,
                    std::function<void()> click) {
  spot.removeChildren();
  return spot.make<StandardButton>(skin, caption, std::move(click));
}

}  // namespace

StandardButton& redButton(Node& parent, std::string_view caption, std::function<void()> click) {
  return put(parent.find("redBtn"), StandardButton::Skin::Red, caption, std::move(click));
}

StandardButton& blueButton(Node& parent, std::string_view caption, std::function<void()> click) {
  return put(parent.find("blueBtn"), StandardButton::Skin::Blue, caption, std::move(click));
}
