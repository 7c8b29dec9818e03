#pragma once
#include <string>
#include <vector>

#include "model/Model.h"

struct PersonColours {
  Colour coat, trim, hair, skin;
};

// A person in uniform down to the chest, from parts: coat man beard peaked_cap. Further ones tell
// the mood (glad grim stern wry calm keen), the pose (aside away leaning upright) and what one
// remembers them by (glasses eyepatch scar pipe headset bandage scarf fur_collar). The eyes are at
// the origin's height; y is up and z towards the viewer. A head is about two units high.
Model person(const std::vector<std::string>& parts, const PersonColours& colours);
