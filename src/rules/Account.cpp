#include "rules/Account.h"

#include <algorithm>

#include "rules/Characters.h"
#include "rules/Lengths.h"
#include "rules/Name.h"
#include "rules/TextValues.h"

namespace {

const TextValue lengthTexts[] = {
    {"shortest_account", shortestAccountName}, {"longest_account", longestAccountName},
    {"shortest_password", shortestPassword},   {"longest_password", longestPassword},
    {"shortest_name", shortestRoleName},       {"longest_name", longestRoleName}};

bool isLetterOrDigit(char c) {
  return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
}

}  // namespace

AwardList bindReward() {
  return {{100, AwardType::Diamond, 0}, {20000, AwardType::Silver, 0}};
}

std::optional<Refusal> whyNotAccount(const std::string& name, const std::string& password) {
  if (name.size() < shortestAccountName || name.size() > longestAccountName ||
      !std::all_of(name.begin(), name.end(), isLetterOrDigit)) {
    return badAccountName;
  }
  const size_t length = countCharacters(password);
  if (length < shortestPassword || length > longestPassword) return badPassword;
  return std::nullopt;
}

std::optional<Refusal> whyNotRoleName(const std::string& name) {
  const size_t length = countCharacters(name);
  if (length < shortestRoleName || length > longestRoleName) return badRoleName;
  for (std::string_view rest = name; !rest.empty();) {
    if (!isNameLetter(takeCharacter(rest))) return badRoleName;
  }
  if (lookOf(name).empty()) return badRoleName;
  if (soundsOfficial(name)) return roleNameTaken;
  return std::nullopt;
}
