#pragma once

#include <cstddef>

// How many characters names and passwords may have.
constexpr size_t longestAccountName = 15, longestPassword = 20;
constexpr size_t longestRoleName = 12;
