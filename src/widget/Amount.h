#pragma once

#include <cstdint>
#include <string>

#include "engine/Text.h"

// Writes an amount behind these words. The first one is there at once; from then on it counts up or
// down to the new one.
void showAmount(Text& text, int64_t amount, std::string words = {});

// Writes all digits, smaller where they would be wider than this.
void showWhole(Text& text, int64_t amount, float width, std::string words = {});
