#pragma once

#include "rules/Time.h"

// When a script's game starts, on every run the same. Model players who are to be played by one
// live until then.
inline const Time scriptsBegin = startOfDay(20812) + hours(14);
