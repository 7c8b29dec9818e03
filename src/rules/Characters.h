#pragma once

#include <algorithm>
#include <string_view>

// Characters, not bytes: a Chinese one takes three bytes.
inline size_t countCharacters(std::string_view utf8) {
  return static_cast<size_t>(
      std::count_if(utf8.begin(), utf8.end(), [](char c) { return (c & 0xc0) != 0x80; }));
}
