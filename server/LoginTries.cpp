#include "server/LoginTries.h"

namespace {

constexpr Time period = minutes(10);
constexpr size_t manyCounts = 10000;

}  // namespace

bool LoginTries::allows(const std::string& address, const std::string& account, Time now) const {
  return allows(address + ' ' + account, 5, now) && allows(address, 30, now) &&
         allows(' ' + account, 100, now);
}

void LoginTries::addFailed(const std::string& address, const std::string& account, Time now) {
  add(address + ' ' + account, now);
  add(address, now);
  add(' ' + account, now);
}

bool LoginTries::allows(const std::string& key, int limit, Time now) const {
  const auto count = counts_.find(key);
  return count == counts_.end() || count->second.until <= now || count->second.tries < limit;
}

void LoginTries::add(const std::string& key, Time now) {
  if (counts_.size() >= manyCounts) {
    std::erase_if(counts_, [now](const auto& entry) { return entry.second.until <= now; });
  }
  Count& count = counts_[key];
  if (count.until <= now) count = {now + period, 0};
  ++count.tries;
}
