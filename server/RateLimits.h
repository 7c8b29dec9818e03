#pragma once

#include <map>
#include <string>

#include "rules/Time.h"

// Limits how often something may be tried within ten minutes. Counts are kept in memory only.
class RateLimits {
 public:
  // Wrong passwords: limited by address, by account, and by both together.
  // Tries from elsewhere don't count against an address from which the account has logged in.
  bool allows(const std::string& address, const std::string& account, bool isKnown, Time now) const;
  void addFailed(const std::string& address, const std::string& account, Time now);
  // Anything else, such as new guests of an address. The caller chooses key and limit.
  bool allows(const std::string& key, int limit, Time now) const;
  void add(const std::string& key, Time now);

 private:
  struct Count {
    Time end = 0;  // of the period
    int tries = 0;
  };
  std::map<std::string, Count> counts_;
};
