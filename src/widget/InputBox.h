#pragma once

#include <string_view>

#include "engine/TextField.h"

// Puts a text input on a designed background, `right` short of its right end.
TextField& addInput(Node& background, std::string_view placeholder, int maxLength, float right = 0);
