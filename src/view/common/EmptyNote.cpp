#include "view/common/EmptyNote.h"

#include "engine/Sprite.h"
#include "view/Entrance.h"
#include "view/common/StandardButton.h"
#include "view/style/Type.h"

EmptyNote::EmptyNote(Vec2 middle)
    : Node("empty"),
      picture_(make<Sprite>("Resources/common/img/deserted.png")),
      text_(make<Text>()),
      way_(make<Node>("way")) {
  setPosition(middle);
  setZ(1);  // a list without rows takes touches too
  text_.setStyle(type::text(ink::kCream));
  text_.setAlign(Align::Center, Align::Center);
  way_.setPosition({0, -104});
}

void EmptyNote::say(std::string_view text, ModuleType way) {
  const float up = way == ModuleType::None ? 0 : 42;
  picture_.setPosition({0, 42 + up});
  text_.setPosition({0, -62 + up});
  text_.setText(text);
  way_.removeChildren();
  if (way == ModuleType::None) return;
  way_.make<StandardButton>(StandardButton::Skin::Blue, "前往", [way] { goToModule(way); });
}
