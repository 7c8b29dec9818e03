#include "model/RedDotModel.h"

#include <algorithm>
#include <map>
#include <string>
#include <vector>

#include "manager/Game.h"
#include "rules/Ladder.h"

namespace {

std::map<std::string, std::vector<RedDotRule::Lit>, std::less<>>& rules() {
  static std::map<std::string, std::vector<RedDotRule::Lit>, std::less<>> all;
  return all;
}

}  // namespace

RedDotRule::RedDotRule(const char* key, Lit lit) {
  rules()[key].push_back(lit);
}

bool isLit(std::string_view key) {
  const auto spot = rules().find(key);
  return awardWaits(tables(), user().player(), key, user().now()) ||
         (spot != rules().end() &&
          std::any_of(spot->second.begin(), spot->second.end(), [](auto lit) { return lit(); }));
}
