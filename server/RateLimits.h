#pragma once

#include <map>
#include <string>

#include "rules/Time.h"

// Counts what may be tried only so often within ten minutes.
class RateLimits {
 public:
  // How often passwords can be guessed: from one address, at one account, and from one address at
  // one account.
  bool allows(const std::string& address, const std::string& account, Time now) const;
  void addFailed(const std::string& address, const std::string& account, Time now);
  // Whatever else has a limit, such as new guests.
  bool allows(const std::string& key, int limit, Time now) const;
  void add(const std::string& key, Time now);

 private:
  struct Count {
    Time until = 0;
    int tries = 0;
  };
  std::map<std::string, Count> counts_;
};
