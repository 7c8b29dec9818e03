#pragma once

#include "engine/Sprite.h"

// A brass border around a picture that lies over a dimmed screen with nothing but its hard edges.
// What stands on the picture's upper edge may belong to it.
inline void addRim(Node& picture, float above = 0) {
  constexpr float kEdge = 7;
  const Size size{picture.size().width, picture.size().height + above};
  auto& rim = picture.make<ImageView>();
  rim.setPicture("Resources/common/frame/kuang02.png");
  rim.setSlice(Rect{20, 20, 425, 351});
  rim.setSize({size.width + 2 * kEdge, size.height + 2 * kEdge});
  rim.setPosition({size.width / 2, size.height / 2});
  rim.setZ(-1);
}
