#include "view/BaseItem.h"

#include "engine/Display.h"

BaseItem::BaseItem(std::string_view path, const HandlerProvider& provider)
    : Node(std::string(path.substr(path.rfind('/') + 1))) {
  LayoutResult built = createLayout(path, provider);
  canvas_ = built.canvas;
  layout_ = &add(std::move(built.root));
}

void BaseItem::hangFromTop(std::initializer_list<std::string_view> parts) {
  for (const auto name : parts) {
    Node& part = find(name);
    const auto place = [&part, y = part.position().y] {
      const float raised = y + Display::get().above();
      part.setPosition({part.position().x, raised});
      std::optional<LayoutRules> rules = part.rules();  // or the next layout would bring it back
      if (rules) rules->position.y = raised;
      part.setRules(rules);
    };
    place();
    part.keep(Display::get().resized.listen(place));
  }
}
