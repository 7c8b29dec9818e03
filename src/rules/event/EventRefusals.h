#pragma once

#include "rules/Refusal.h"

// What several events say of an award that can't be claimed yet.
constexpr Refusal tooFewDays{2983};
constexpr Refusal goalNotReached{2987};
constexpr Refusal notRecharged{2989};
