#include "model/LoginModel.h"

#include <algorithm>

namespace {

constexpr size_t kMostNamedAccounts = 10;

// Guests are told apart by their tokens alone: another storage gives the same numbers again.
bool isSame(const RememberedAccount& one, const RememberedAccount& other) {
  return one.token == other.token ||
         (!one.account.name.empty() && one.account.name == other.account.name);
}

void putFirst(std::vector<RememberedAccount>& accounts, const RememberedAccount& account) {
  std::erase_if(accounts, [&](const auto& known) { return isSame(known, account); });
  accounts.insert(accounts.begin(), account);
  // Drops the oldest named accounts. Guests stay: their token is the only way into the account.
  size_t named = 0;
  std::erase_if(accounts, [&](const auto& known) {
    return !known.account.name.empty() && ++named > kMostNamedAccounts;
  });
}

}  // namespace

std::string RememberedAccount::label() const {
  return account.name.empty() ? "游客" + std::to_string(account.guest) : account.name;
}

LoginModel::LoginModel(std::filesystem::path file, std::string server)
    : server_(std::move(server)),
      remembered_(DeviceFile(std::move(file), DeviceFile::Worth::All)) {}

const std::vector<RememberedAccount>& LoginModel::accounts() const {
  static const std::vector<RememberedAccount> none;
  const auto found = remembered_->find(server_);
  return found == remembered_->end() ? none : found->second;
}

const RememberedAccount* LoginModel::account() const {
  const auto found = std::ranges::find_if(
      accounts(), [this](const RememberedAccount& account) { return !isRefused(account); });
  return found == accounts().end() ? nullptr : &*found;
}

void LoginModel::remember(RememberedAccount account, bool tellScreens) {
  // Another account that has played elsewhere. A new one begins in the district that was chosen.
  const bool isOther = accounts().empty() || !isSame(accounts().front(), account);
  if (isOther && account.account.district != 0) chosen_ = 0;
  refused_.erase(account.token);
  change([account = std::move(account)](auto& accounts) { putFirst(accounts, account); });
  if (tellScreens) changed_();
}

void LoginModel::refuse(const std::string& token) {
  refused_.insert(token);
  changed_();
}

void LoginModel::keep() {
  change([known = accounts()](auto& accounts) {
    for (auto account = known.rbegin(); account != known.rend(); ++account) {
      putFirst(accounts, *account);
    }
  });
}

void LoginModel::change(const std::function<void(std::vector<RememberedAccount>&)>& act) {
  remembered_.change([act, server = server_](Accounts& all) { act(all[server]); },
                     [this](bool kept) { isKept_ = kept; });
}

const DistrictInfo* LoginModel::findDistrict(int number) const {
  const auto found = std::ranges::find(districts_, number, &DistrictInfo::number);
  return found == districts_.end() ? nullptr : &*found;
}

void LoginModel::setDistricts(std::vector<DistrictInfo> districts) {
  districts_ = std::move(districts);
  changed_();
}

const DistrictInfo* LoginModel::district() const {
  if (const auto* chosen = findDistrict(chosen_)) return chosen;
  const auto* last = account() ? findDistrict(account()->account.district) : nullptr;
  return last || districts_.empty() ? last : &districts_.back();
}

void LoginModel::choose(int district) {
  chosen_ = district;
  changed_();
}

void LoginModel::rememberDistrict() {
  if (!account() || !district()) return;
  RememberedAccount now = *account();
  now.account.district = district()->number;
  remember(std::move(now));
}
