#include "rules/Account.h"

#include <algorithm>

#include "rules/Characters.h"
#include "rules/Lengths.h"

namespace {

bool isLetterOrDigit(char c) {
  return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
}

}  // namespace

AwardList bindReward() {
  return {{100, AwardType::Diamond, 0}, {20000, AwardType::Silver, 0}};
}

std::optional<Refusal> whyNotAccount(const std::string& name, const std::string& password) {
  if (name.size() < 4 || name.size() > longestAccountName ||
      !std::all_of(name.begin(), name.end(), isLetterOrDigit)) {
    return badAccountName;
  }
  const size_t length = countCharacters(password);
  if (length < 6 || length > longestPassword) return badPassword;
  return std::nullopt;
}

// Letters of any language, digits and the dot between the parts of a foreign name.
std::optional<Refusal> whyNotRoleName(const std::string& name) {
  if (name == serviceName || name == headquartersName) return roleNameTaken;
  const size_t length = countCharacters(name);
  if (length < 2 || length > longestRoleName) return badRoleName;
  for (size_t i = 0; i < name.size(); ++i) {
    const auto c = static_cast<unsigned char>(name[i]);
    if (c < 0x80 && !isLetterOrDigit(name[i]) && name[i] != '-' && name[i] != '_')
      return badRoleName;
    // Blanks, marks that steer the direction of text and other invisible ones: U+0080 to U+00A0,
    // U+2000 to U+206F, U+3000 and U+FE00 upwards.
    const auto at = [&](size_t n) {
      return i + n < name.size() ? static_cast<unsigned char>(name[i + n]) : 0;
    };
    const bool invisible = (c == 0xc2 && at(1) <= 0xa0) ||
                           (c == 0xe2 && (at(1) == 0x80 || (at(1) == 0x81 && at(2) <= 0xaf))) ||
                           (c == 0xe3 && at(1) == 0x80 && at(2) == 0x80) || c >= 0xef;
    if (invisible) return badRoleName;
  }
  return std::nullopt;
}
