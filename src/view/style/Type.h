#pragma once

#include "engine/Text.h"

// Colours of texts.
namespace ink {
constexpr Color kWhite{}, kCream{235, 226, 200}, kGold{254, 228, 144}, kQuiet{207, 200, 166};
constexpr Color kGreen{142, 232, 122};  // ready, gained, time left
constexpr Color kRed{255, 120, 100};    // missing, lost
}  // namespace ink

// Texts come in four sizes and two weights. Only those on pictures have an outline.
namespace type {

inline TextStyle title(Color color = {}) {
  return {.face = FontFace::Bold, .size = 40, .color = color};
}
inline TextStyle heading(Color color = {}) {
  return {.face = FontFace::Bold, .size = 28, .color = color};
}
inline TextStyle name(Color color = {}) {
  return {.face = FontFace::Bold, .size = 22, .color = color};
}
inline TextStyle text(Color color = {}) {
  return {.size = 22, .color = color};
}
inline TextStyle small(Color color = {}) {
  return {.size = 20, .color = color};
}

inline TextStyle onPicture(TextStyle style, Color edge = {0, 0, 0}) {
  style.face = FontFace::Bold;
  style.outline = {edge, 2};
  return style;
}

// Gives a layout's text the outline that it needs on a picture.
inline void onPicture(Text& text) {
  text.setStyle(onPicture(text.style()));
}

// Makes a layout's texts below the size of a heading neither bold nor edged.
inline void onPanel(Node& node) {
  constexpr float kHeading = 24;
  if (auto* text = dynamic_cast<Text*>(&node); text && text->style().size < kHeading) {
    TextStyle style = text->style();
    style.face = FontFace::Regular;
    style.outline.reset();
    text->setStyle(style);
  }
  for (const auto& child : node.children()) onPanel(*child);
}

}  // namespace type
