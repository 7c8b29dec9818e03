/*
 * Collects named values as rules register them and puts them into texts in place of {name}. Only
 * the way to tell a value is kept, so one that depends on tables is worked out each time a text is
 * filled.
 */
#include "rules/TextValues.h"

#include <map>

#include "rules/Unlocks.h"
#include "rules/data/Tables.h"

namespace {

constexpr std::string_view openPrefix = "open:";

auto& values() {
  // Local to the function so that it exists as soon as the first TextValue constant of another
  // file registers.
  static std::map<std::string, TextValue::Tell, std::less<>> all;
  return all;
}

std::string valueOf(const Tables& tables, std::string_view name) {
  // "open:arena" asks for the unlock "arena" and gives its level; such names need no registration.
  if (name.starts_with(openPrefix))
    return std::to_string(unlockOf(tables, name.substr(openPrefix.size())).level);
  const auto value = values().find(name);
  if (value == values().end()) throw DataError("no rule gives texts a {" + std::string(name) + "}");
  return value->second(tables);
}

}  // namespace

TextValue::TextValue(const char* name, int64_t number)
    : TextValue(name, [text = std::to_string(number)](const Tables&) { return text; }) {}

TextValue::TextValue(const char* name, Tell tell) {
  if (!values().emplace(name, std::move(tell)).second)
    throw std::logic_error(std::string("two rules give texts a {") + name + "}");
}

TextValue::Tell inWords(int number) {
  constexpr const char* words[] = {"零", "一", "两", "三", "四", "五",
                                   "六", "七", "八", "九", "十"};
  // The words cover 0 to 10, so -1 and 11 come out as digits.
  const bool isShort = number >= 0 && size_t(number) < std::size(words);
  return [text = isShort ? words[number] : std::to_string(number)](const Tables&) { return text; };
}

std::string withValues(const Tables& tables, std::string_view text) {
  std::string filled;
  size_t from = 0;
  for (size_t begin; (begin = text.find('{', from)) != text.npos;) {
    const size_t end = text.find('}', begin);
    // A brace that is never closed is no placeholder: the rest of the text stays as it is.
    if (end == text.npos) break;
    filled.append(text, from, begin - from);
    filled += valueOf(tables, text.substr(begin + 1, end - begin - 1));
    from = end + 1;
  }
  return filled.append(text, from);
}
