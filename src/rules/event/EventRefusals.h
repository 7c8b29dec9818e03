#pragma once

#include "rules/Refusal.h"

// What several events answer.
constexpr Refusal attemptsUsedUp{2980};
constexpr Refusal tooFewDays{2983};
constexpr Refusal goalNotReached{2987};
constexpr Refusal notRecharged{2989};
