#pragma once
#include <string>

#include "model/Model.h"

// Things that fit on a table: what icons show, and what lies about in rooms. They stand on the
// ground around the origin, about one unit high; flat ones face along z.
struct Thing {
  Model model;
  bool isFlat = false, isFront = false;  // seen a little from the side, or straight on
  // Where it is looked at, and how much is seen: for pictures that lie over each other. Without a
  // span it fills its picture.
  Vector middle;
  float span = 0;
};

bool hasThing(const std::string& name);
// The colour is that of things that come in several, such as ingots.
Thing thing(const std::string& name, Colour colour = {198, 152, 72});
