#include "server/RateLimits.h"

namespace {

constexpr Time period = minutes(10);
constexpr size_t manyCounts = 10000;
constexpr int perAccountAndAddress = 5;
constexpr int perAddress = 300;  // a school or a mobile network shares one among many players
constexpr int perAccount = 100;

// One that ends too late began while the clock was ahead.
bool isOver(Time end, Time now) {
  return end <= now || end > now + period;
}

}  // namespace

bool RateLimits::allows(const std::string& address, const std::string& account, bool isKnown,
                        Time now) const {
  return allows(address + ' ' + account, perAccountAndAddress, now) &&
         allows(address, perAddress, now) && (isKnown || allows(' ' + account, perAccount, now));
}

void RateLimits::addFailed(const std::string& address, const std::string& account, Time now) {
  add(address + ' ' + account, now);
  add(address, now);
  add(' ' + account, now);
}

bool RateLimits::allows(const std::string& key, int limit, Time now) const {
  const auto count = counts_.find(key);
  return count == counts_.end() || isOver(count->second.end, now) || count->second.tries < limit;
}

void RateLimits::add(const std::string& key, Time now) {
  if (counts_.size() >= manyCounts) {
    std::erase_if(counts_, [now](const auto& entry) { return isOver(entry.second.end, now); });
  }
  Count& count = counts_[key];
  if (isOver(count.end, now)) count = {now + period, 0};
  ++count.tries;
}
