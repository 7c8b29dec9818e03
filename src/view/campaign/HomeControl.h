#pragma once

#include "view/scene/MainScene.h"

// The way home of the campaign's screens takes taps on the whole of its picture.
inline void useHomeControl(Widget& home) {
  constexpr Size picture{174, 90};
  LayoutRules rules = home.rules().value();
  rules.position.x = picture.width / 2;
  rules.size = picture;
  home.setRules(rules);
  home.setSize(picture);
  home.onClick([] { goHome(); });
}
