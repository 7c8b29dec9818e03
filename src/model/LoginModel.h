#pragma once

#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/Subscription.h"
#include "rules/Account.h"
#include "utils/DeviceFile.h"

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

  // The account that logged in last comes first.
  const std::vector<RememberedAccount>& accounts() const;
  // The one that plays: the first that the server hasn't refused.
  const RememberedAccount* account() const;
  // Open screens follow unless they are to stay as they are.
  void remember(RememberedAccount account, bool tellScreens = true);

  // The server doesn't know the token now. It stays: it may be a guest's only key, and the server
  // may have been started with another storage.
  void refuse(const std::string& token);
  bool isRefused(const RememberedAccount& account) const {
    return refused_.contains(account.token);
  }

  // Whether this device still knows the accounts after the game has ended, as far as the last try
  // told; and another try.
  bool isKept() const { return isKept_; }
  void keep();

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
  using Accounts = std::map<std::string, std::vector<RememberedAccount>>;  // by server
  void change(const std::function<void(std::vector<RememberedAccount>&)>& act);

  const std::string server_;
  Remembered<Accounts> remembered_;
  bool isKept_ = true;
  std::set<std::string> refused_;  // tokens
  std::vector<DistrictInfo> districts_;
  int chosen_ = 0;
  Signal<> changed_;
};
