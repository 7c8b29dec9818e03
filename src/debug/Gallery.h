#pragma once

#include <string>

// Opens a shared dialog or widget by its name, filled as a screen would fill it. Scripts look at
// them with `open NAME`. Throws std::runtime_error, with all names, for one that isn't there.
void openFromGallery(const std::string& name);
