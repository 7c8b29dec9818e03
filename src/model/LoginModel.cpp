#include "model/LoginModel.h"

#include <algorithm>
#include <fstream>

#include "engine/Log.h"
#include "rules/Fields.h"

namespace fs = std::filesystem;

namespace {
constexpr size_t kMostNamedAccounts = 10;
}

std::string RememberedAccount::label() const {
  return account.name.empty() ? "游客" + std::to_string(account.guest) : account.name;
}

LoginModel::LoginModel(fs::path file, std::string server)
    : file_(std::move(file)), accounts_(remembered_[std::move(server)]) {
  std::ifstream in(file_, std::ios::binary);
  const std::string text{std::istreambuf_iterator<char>(in), {}};
  if (text.empty()) return;
  try {
    Fields::read(Json::parse(text), remembered_);
  } catch (const JsonError& error) {
    warn("The remembered accounts are unreadable: " + std::string(error.what()));
  }
}

void LoginModel::remember(RememberedAccount account) {
  // Another account has played elsewhere.
  if (accounts_.empty() || accounts_.front().label() != account.label()) chosen_ = 0;
  std::erase_if(accounts_, [&](auto& known) {
    return known.token == account.token || known.label() == account.label();
  });
  accounts_.insert(accounts_.begin(), std::move(account));
  // The oldest leave. A guest stays: without its token nobody could enter it again.
  size_t named = 0;
  std::erase_if(accounts_, [&](auto& known) {
    return !known.account.name.empty() && ++named > kMostNamedAccounts;
  });
  save();
  changed_();
}

void LoginModel::forget(const std::string& token) {
  std::erase_if(accounts_, [&](auto& known) { return known.token == token; });
  save();
  changed_();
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

void LoginModel::save() const {
  std::string text;
  Fields::append(text, remembered_);
  const fs::path fresh = file_.string() + ".new";
  std::error_code error;
  {
    std::ofstream out(fresh, std::ios::binary);
    fs::permissions(fresh, fs::perms::owner_read | fs::perms::owner_write, error);
    out << text;
    if (!out.flush()) return warn("The accounts can't be remembered: " + fresh.string());
  }
  fs::rename(fresh, file_, error);
  if (error) warn("The accounts can't be remembered: " + error.message());
}
