#pragma once

#include <map>
#include <string>

#include "rules/Time.h"
#include "server/Origin.h"

// The network around an address may send this many times as much as that address alone.
constexpr int aroundTimes = 3;

// Limits how often something may be tried within ten minutes. Counts are kept in memory only.
class RateLimits {
 public:
  // Wrong passwords: limited by origin, by account, and by both together.
  // Tries from elsewhere don't count against an address from which the account has logged in.
  bool allows(const Origin& origin, const std::string& account, bool isKnown, Time now) const;
  void addFailed(const Origin& origin, const std::string& account, Time now);
  // Anything else, such as new guests of an address. The caller chooses the limit, and a key that
  // tells what is counted.
  bool allows(const std::string& key, const Origin& origin, int limit, Time now) const;
  void add(const std::string& key, const Origin& origin, Time now);
  bool allows(const std::string& key, int limit, Time now) const;
  void add(const std::string& key, Time now);
  int count(const std::string& key, Time now) const;

 private:
  struct Count {
    Time end = 0;  // of the period
    int tries = 0;
  };
  std::map<std::string, Count> counts_;
  size_t mostCounts_ = 0;  // before those that are over are dropped
};
