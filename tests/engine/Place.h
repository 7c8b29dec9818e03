#pragma once

#include "engine/Node.h"

// Makes a node that fills this box of its parent.
template <class N>
N& place(Node& parent, Rect box) {
  N& node = parent.make<N>();
  node.setAnchor({0, 0});
  node.setPosition({box.x, box.y});
  node.setSize({box.width, box.height});
  return node;
}
