#pragma once

#include <cstdint>
#include <string_view>

#include "rules/Attributes.h"

// Notices of one line that lie over all screens for a moment and take no touches. Those that come
// together take quick turns in one place, since a second line would cover what is below.

void toast(std::string_view message);

// "获得 [icon] x 1000". A critical gain carries its mark.
void toastGain(std::string_view picture, int64_t amount, bool critical = false);
// "战车经验 +1000"
void toastPoints(std::string_view name, int64_t points, bool critical = false);
void toastReputation(int64_t amount);
// Tells exploits together with something else.
void toastMedals(int64_t exploits, std::string_view picture, int64_t amount);

// Tells what all tanks gain of an attribute.
void toastBonus(AttributeType type, int64_t gain);

// Tells that the catalogue has a tank more, or several.
void toastNewTank(std::string_view names);

// Lets the formation's power count up. Further gains go on where it stands.
void toastPower(int64_t before, int64_t now);

bool toastsShow();
