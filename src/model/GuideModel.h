#pragma once

#include <functional>
#include <string>

#include "rules/ModuleType.h"

// Whether the town shows the way into a feature yet. A newcomer meets one after the other.
bool townShows(ModuleType module);

// The one thing worth doing now, as the town's hint names it.
struct NextThing {
  std::string text;
  std::function<void()> go;
};
NextThing nextThing();
