#pragma once

#include <sodium.h>

#include <cstdint>
#include <string_view>

// How far a row's number lies from the one before. Players watch fights by their number: nobody
// shall find all others from one.
inline int64_t gapIn(std::string_view table) {
  return table == "fight" ? 1 + int64_t{randombytes_uniform(1 << 20)} : 1;
}
