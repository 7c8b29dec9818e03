#pragma once

#include "engine/Text.h"
#include "view/style/Type.h"

// Makes the design's grey words cream: on the dark grounds of the login they look disabled.
inline void brightenWords(Node& node) {
  constexpr Color kGrey{172, 183, 192};
  if (auto* text = dynamic_cast<Text*>(&node); text && text->style().color == kGrey)
    text->setTextColor(ink::kCream);
  for (const auto& child : node.children()) brightenWords(*child);
}
