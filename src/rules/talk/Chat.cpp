/*
 * Cleans what a player writes and then judges its length; whyNotSay expects text that plainText
 * has already trimmed.
 */
#include "rules/talk/Chat.h"

#include "rules/Characters.h"

std::string plainText(const std::string& written, bool lineBreaks) {
  std::string text;
  size_t end = 0;  // of the last character that can be seen
  for (std::string_view rest = written; !rest.empty();) {
    const size_t at = written.size() - rest.size();
    const char32_t character = takeCharacter(rest);
    const bool breaks = character == '\n' && lineBreaks;
    if (isInvisible(character) || (character < ' ' && !breaks)) continue;
    if (isBlank(character) && text.empty()) continue;
    // The bytes are copied as written, from where this character began to where the rest now
    // starts.
    text.append(written, at, written.size() - rest.size() - at);
    if (!isBlank(character)) end = text.size();
  }
  // Drops blanks at the end; a line of blanks alone becomes empty, which whyNotSay refuses.
  text.resize(end);
  return text;
}

std::optional<Refusal> whyNotSay(const std::string& text, size_t longest) {
  if (text.empty()) return nothingSaid;
  if (countCharacters(text) > longest) return saidTooMuch;
  return std::nullopt;
}
