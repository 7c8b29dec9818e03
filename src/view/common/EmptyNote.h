#pragma once

#include <string_view>

#include "engine/Text.h"
#include "rules/ModuleType.h"

// What a list shows in its middle while it has no rows: a deserted camp, why there is nothing, and
// perhaps the way to where the player gets some.
class EmptyNote : public Node {
 public:
  explicit EmptyNote(Vec2 middle);

  void say(std::string_view text, ModuleType way = ModuleType::None);

 private:
  Node& picture_;
  Text& text_;
  Node& way_;
};
