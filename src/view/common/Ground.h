#pragma once

#include "engine/Sprite.h"

// A dark ground on which texts can be read, behind all that its parent holds.
inline Panel& addGround(Node& parent, const Rect& place) {
  auto& ground = parent.make<Panel>();
  ground.setFill(Color{0, 0, 0, 150});
  ground.setPosition({place.x, place.y});
  ground.setSize({place.width, place.height});
  ground.setZ(-1);
  return ground;
}
