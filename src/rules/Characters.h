#pragma once

#include <algorithm>
#include <string_view>

// Characters, not bytes: a Chinese one takes three bytes.
inline size_t countCharacters(std::string_view utf8) {
  return static_cast<size_t>(
      std::count_if(utf8.begin(), utf8.end(), [](char c) { return (c & 0xc0) != 0x80; }));
}

// Takes the first character off a text that isn't empty; 0 for a byte that belongs to none.
char32_t takeCharacter(std::string_view& utf8);

// Leaves no room either: control characters, signs that steer others or join them.
bool isInvisible(char32_t character);
// Leaves room and nothing in it.
bool isBlank(char32_t character);
