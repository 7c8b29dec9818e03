#pragma once

#include <cstddef>

// How many characters names and passwords may have.
constexpr size_t shortestAccountName = 4, longestAccountName = 15;
constexpr size_t shortestPassword = 6, longestPassword = 20;
constexpr size_t shortestRoleName = 2, longestRoleName = 12;  // also a legion's
