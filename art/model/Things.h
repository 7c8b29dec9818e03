#pragma once
#include <string>

#include "model/Model.h"

// Things that fit on a table: what icons show, and what lies about in rooms. They stand on the
// ground around the origin, about one unit high; flat ones face along z.
struct Thing {
  Model model;
  bool isFlat = false, isFront = false;  // seen a little from the side, or straight on
};

bool hasThing(const std::string& name);
// The colour is that of things that come in several, such as ingots.
Thing thing(const std::string& name, Colour colour = {198, 152, 72});
