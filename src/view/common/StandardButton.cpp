#include "view/common/StandardButton.h"

StandardButton::StandardButton(Skin skin, std::string_view caption, std::function<void()> click)
    : BaseItem(skin == Skin::Blue ? "view/common/Button1" : "view/common/Button2"),
      skin_(skin),
      button_(layout().find<Button>("Button_1")) {
  setCaption(caption);
  button_.onClick(std::move(click));
}

void StandardButton::setCaption(std::string_view caption) {
  auto& text = button_.find<Text>("btn_txt");
  text.setMaxWidth(130);
  text.setText(caption);
}

void StandardButton::change(std::string_view caption, std::function<void()> click) {
  setCaption(caption);
  button_.onClick(std::move(click));
  setVisible(true);
  button_.enable();
  setRedDot(false);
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

StandardButton& putButton(Node& spot, StandardButton::Skin skin, std::string_view caption,
                          std::function<void()> click) {
  // One made anew would lose the finger that presses it.
  for (const auto& child : spot.children()) {
    auto* button = dynamic_cast<StandardButton*>(child.get());
    if (!button || button->skin() != skin) continue;
    button->change(caption, std::move(click));
    return *button;
  }
  spot.removeChildren();
  return spot.make<StandardButton>(skin, caption, std::move(click));
}

StandardButton& redButton(Node& parent, std::string_view caption, std::function<void()> click) {
  return putButton(parent.find("redBtn"), StandardButton::Skin::Red, caption, std::move(click));
}

StandardButton& blueButton(Node& parent, std::string_view caption, std::function<void()> click) {
  return putButton(parent.find("blueBtn"), StandardButton::Skin::Blue, caption, std::move(click));
}
