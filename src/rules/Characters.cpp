#include "rules/Characters.h"

#include <iterator>

namespace {

struct Range {
  char32_t first, last;
};

// What Unicode calls ignorable, controls, and what has no meaning that all share.
constexpr Range invisible[] = {{0, 8},
                               {0xe, 0x1f},
                               {0x7f, 0x9f},
                               {0xad, 0xad},
                               {0x34f, 0x34f},
                               {0x61c, 0x61c},
                               {0x17b4, 0x17b5},
                               {0x180b, 0x180f},
                               {0x200b, 0x200f},
                               {0x2028, 0x202e},
                               {0x2060, 0x206f},
                               {0xe000, 0xf8ff},
                               {0xfe00, 0xfe0f},
                               {0xfeff, 0xfeff},
                               {0xfff0, 0xfffb},
                               {0x13430, 0x13455},
                               {0x1bca0, 0x1bca3},
                               {0x1d173, 0x1d17a},
                               {0xe0000, 0x10ffff}};

// Blanks, the fillers of Korean syllables, and the sign for blind readers without a dot.
constexpr Range blank[] = {{9, 0xd},         {0x20, 0x20},     {0xa0, 0xa0},     {0x115f, 0x1160},
                           {0x1680, 0x1680}, {0x2000, 0x200a}, {0x202f, 0x202f}, {0x205f, 0x205f},
                           {0x2800, 0x2800}, {0x3000, 0x3000}, {0x3164, 0x3164}, {0xffa0, 0xffa0}};

template <size_t count>
bool isIn(const Range (&ranges)[count], char32_t character) {
  const auto range =
      std::partition_point(std::begin(ranges), std::end(ranges),
                           [character](const Range& range) { return range.last < character; });
  return range != std::end(ranges) && range->first <= character;
}

}  // namespace

char32_t takeCharacter(std::string_view& utf8) {
  const auto byte = [&](size_t i) { return static_cast<unsigned char>(utf8[i]); };
  const unsigned char first = byte(0);
  const size_t length = first < 0x80                    ? 1
                        : first >= 0xc2 && first < 0xe0 ? 2
                        : first >= 0xe0 && first < 0xf0 ? 3
                        : first >= 0xf0 && first < 0xf5 ? 4
                                                        : 0;
  bool isWhole = length > 0 && length <= utf8.size();
  char32_t character = length == 1 ? first : first & (0x7f >> length);
  for (size_t i = 1; isWhole && i < length; ++i) {
    isWhole = (byte(i) & 0xc0) == 0x80;
    character = character << 6 | (byte(i) & 0x3f);
  }
  utf8.remove_prefix(isWhole ? length : 1);
  return isWhole ? character : 0;
}

bool isInvisible(char32_t character) {
  return isIn(invisible, character);
}

bool isBlank(char32_t character) {
  return isIn(blank, character);
}
