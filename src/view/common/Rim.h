#pragma once

#include "engine/Sprite.h"

// A brass border around a picture that lies over a dimmed screen with nothing but its hard edges.
inline void addRim(Node& picture) {
  constexpr float kEdge = 7;
  const Size size = picture.size();
  auto& rim = picture.make<ImageView>();
  rim.setPicture("Resources/common/frame/kuang02.png");
  rim.setSlice(Rect{20, 20, 425, 351});
  rim.setSize({size.width + 2 * kEdge, size.height + 2 * kEdge});
  rim.setPosition({size.width / 2, size.height / 2});
  rim.setZ(-1);
}
