#pragma once

#include "engine/Node.h"

// Banks of fog that drift over a battle field, around the node's own place.
class Fog : public Node {
 public:
  Fog();
};
