#pragma once

#include "engine/Text.h"
#include "view/common/Rim.h"
#include "view/style/Type.h"

// Makes the design's grey words cream: on the dark grounds of the login they look disabled.
inline void brightenWords(Node& node) {
  constexpr Color kGrey{172, 183, 192};
  if (auto* text = dynamic_cast<Text*>(&node); text && text->style().color == kGrey)
    text->setTextColor(ink::kCream);
  for (const auto& child : node.children()) brightenWords(*child);
}

// Gives a panel of the login the brass border that dialogs have in the game, in place of its line.
inline void dressPanel(Node& layout, const char* face = "bg_2", const char* line = "bg2_4") {
  brightenWords(layout);
  addRim(layout.find(face));
  layout.find(line).setVisible(false);
}
