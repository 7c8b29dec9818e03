#include "rules/talk/Chat.h"

#include "rules/Characters.h"

#include <algorithm>

namespace {

// The length of the character that begins here, and whether it can be seen; 0 if it is none.
struct Character {
  size_t length;
  bool isSeen;
};

Character characterAt(const std::string& text, size_t at) {
  const auto byte = [&](size_t i) { return static_cast<unsigned char>(text[i]); };
  const unsigned char first = byte(at);
  const size_t length = first < 0x80                    ? 1
                        : first >= 0xc2 && first < 0xe0 ? 2
                        : first >= 0xe0 && first < 0xf0 ? 3
                        : first >= 0xf0 && first < 0xf5 ? 4
                                                        : 0;
  if (!length || at + length > text.size()) return {0, false};
  char32_t code = length == 1 ? first : first & (0x7f >> length);
  for (size_t i = 1; i < length; ++i) {
    if ((byte(at + i) & 0xc0) != 0x80) return {0, false};
    code = code << 6 | (byte(at + i) & 0x3f);
  }
  const bool steers = (code >= 0x200b && code <= 0x200f) || (code >= 0x2028 && code <= 0x202e) ||
                      (code >= 0x2060 && code <= 0x206f) || code == 0xfeff || code == 0xad;
  const bool control = code < 0x20 || (code >= 0x7f && code < 0xa0);
  return {length, !steers && !control};
}

}  // namespace

std::string plainText(const std::string& written, bool lineBreaks) {
  std::string text;
  for (size_t at = 0; at < written.size();) {
    const auto [length, isSeen] = characterAt(written, at);
    if (isSeen || (lineBreaks && written[at] == '\n')) text.append(written, at, length);
    at += std::max<size_t>(length, 1);
  }
  const auto isBlank = [](char c) { return c == ' ' || c == '\n'; };
  text.erase(text.begin(), std::find_if_not(text.begin(), text.end(), isBlank));
  while (!text.empty() && isBlank(text.back())) text.pop_back();
  return text;
}

std::optional<Refusal> whyNotSay(const std::string& text, size_t longest) {
  if (text.find_first_not_of(" \n") == std::string::npos) return nothingSaid;
  if (countCharacters(text) > longest) return saidTooMuch;
  return std::nullopt;
}
