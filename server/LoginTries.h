#pragma once

#include <map>
#include <string>

#include "rules/Time.h"

// Limits how often passwords can be guessed: from one address, at one account, and from one
// address at one account.
class LoginTries {
 public:
  bool allows(const std::string& address, const std::string& account, Time now) const;
  void addFailed(const std::string& address, const std::string& account, Time now);
  // The same limit for what costs no password, such as new guests.
  bool allows(const std::string& key, int limit, Time now) const;
  void add(const std::string& key, Time now);

 private:
  struct Count {
    Time until = 0;
    int tries = 0;
  };
  std::map<std::string, Count> counts_;
};
