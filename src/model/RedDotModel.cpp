#include "model/RedDotModel.h"

#include <algorithm>
#include <functional>
#include <map>
#include <set>

#include "manager/Game.h"
#include "rules/Ladder.h"

namespace {

using Rules = std::vector<std::function<bool()>>;

std::map<std::string, Rules, std::less<>>& rules() {
  static std::map<std::string, Rules, std::less<>> all;
  return all;
}

}  // namespace

RedDotRule::RedDotRule(const char* spot, Lit lit) {
  rules()[spot].emplace_back(lit);
}

RedDotRule::RedDotRule(const char* spot, std::initializer_list<const char*> beyond) {
  for (const char* next : beyond) {
    rules()[spot].emplace_back([next] { return isLit(next); });
  }
}

bool isLit(std::string_view spot) {
  const auto own = rules().find(spot);
  return awardWaits(tables(), user().player(), spot, user().now()) ||
         (own != rules().end() &&
          std::ranges::any_of(own->second, [](auto& lit) { return lit(); }));
}

std::vector<std::string> litSpots() {
  std::set<std::string> spots;
  for (const auto& [spot, lit] : rules()) spots.insert(spot);
  for (const AnyLadder* ladder : AnyLadder::all()) spots.insert(ladder->terms().redDot);
  spots.erase("");
  std::erase_if(spots, [](const std::string& spot) { return !isLit(spot); });
  return {spots.begin(), spots.end()};
}
