#pragma once

#include "rules/Refusal.h"

// Several events refuse an award by these until it is earned.
constexpr Refusal tooFewDays{2983};
constexpr Refusal goalNotReached{2987};
constexpr Refusal notRecharged{2989};
