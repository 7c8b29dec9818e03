#include "server/RateLimits.h"

#include <algorithm>

namespace {

constexpr Time period = minutes(10);
constexpr size_t manyCounts = 10000;
constexpr int perAccountAndAddress = 5;
constexpr int perAddress = 300;  // a school or a mobile network shares one among many players
constexpr int perAccount = 100;

}  // namespace

bool RateLimits::allows(const Origin& origin, const std::string& account, bool isKnown,
                        Time now) const {
  return allows("password of " + account, origin, perAccountAndAddress, now) &&
         allows("password", origin, perAddress, now) &&
         (isKnown || allows("password of " + account, perAccount, now));
}

void RateLimits::addFailed(const Origin& origin, const std::string& account, Time now) {
  add("password of " + account, origin, now);
  add("password", origin, now);
  add("password of " + account, now);
}

bool RateLimits::allows(const std::string& key, const Origin& origin, int limit, Time now) const {
  return allows(key + " from " + origin.address, limit, now) &&
         (origin.around.empty() ||
          allows(key + " from " + origin.around, limit * aroundTimes, now));
}

void RateLimits::add(const std::string& key, const Origin& origin, Time now) {
  add(key + " from " + origin.address, now);
  if (!origin.around.empty()) add(key + " from " + origin.around, now);
}

bool RateLimits::allows(const std::string& key, int limit, Time now) const {
  return count(key, now) < limit;
}

int RateLimits::count(const std::string& key, Time now) const {
  const auto count = counts_.find(key);
  return count == counts_.end() || count->second.end <= now ? 0 : count->second.tries;
}

void RateLimits::add(const std::string& key, Time now) {
  if (counts_.size() >= mostCounts_) {
    std::erase_if(counts_, [now](const auto& entry) { return entry.second.end <= now; });
    mostCounts_ = std::max(manyCounts, 2 * counts_.size());  // looked through seldom
  }
  Count& count = counts_[key];
  if (count.end <= now) count = {now + period, 0};
  ++count.tries;
}
