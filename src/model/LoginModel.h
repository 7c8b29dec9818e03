#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "engine/Subscription.h"
#include "rules/Account.h"

// An account that has logged in on this device. In place of its password the device keeps a token,
// which the server can revoke.
struct RememberedAccount {
  AccountInfo account;
  std::string token;
  std::string label() const;  // its name, or a guest's number
  void fields(auto& f) { f("account", account), f("token", token); }
};

// What the login screens show: the account that will play, the districts, and the accounts that
// this device remembers.
class LoginModel {
 public:
  // Each server has accounts of its own.
  LoginModel(std::filesystem::path file, std::string server);

  // The account that logged in last comes first: it is the one that plays.
  const std::vector<RememberedAccount>& accounts() const { return accounts_; }
  const RememberedAccount* account() const {
    return accounts_.empty() ? nullptr : &accounts_.front();
  }
  // Open screens follow unless they are to stay as they are.
  void remember(RememberedAccount account, bool tellScreens = true);
  void forget(const std::string& token);

  const std::vector<DistrictInfo>& districts() const { return districts_; }
  const DistrictInfo* findDistrict(int number) const;
  void setDistricts(std::vector<DistrictInfo> districts);

  // The one that will be entered: as chosen, else where the account played last, else the newest.
  const DistrictInfo* district() const;
  void choose(int district);
  void rememberDistrict();  // once the account plays there: a look isn't enough

  [[nodiscard]] Subscription onChange(std::function<void()> listener) {
    return changed_.listen(std::move(listener));
  }

 private:
  void save() const;

  std::filesystem::path file_;
  std::map<std::string, std::vector<RememberedAccount>> remembered_;  // accounts by server
  std::vector<RememberedAccount>& accounts_;
  std::vector<DistrictInfo> districts_;
  int chosen_ = 0;
  Signal<> changed_;
};
