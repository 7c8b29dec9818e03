#include "model/LoginModel.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>
#include <optional>

#include "engine/Log.h"
#include "rules/data/Fields.h"

namespace fs = std::filesystem;

namespace {

constexpr size_t kMostNamedAccounts = 10;

using Remembered = std::map<std::string, std::vector<RememberedAccount>>;

// None if there is no such file, or if a crash has cut it short.
std::optional<Remembered> read(const fs::path& file) {
  std::ifstream in(file, std::ios::binary);
  if (!in) return std::nullopt;
  try {
    Remembered remembered;
    Fields::read(Json::parse(std::string{std::istreambuf_iterator<char>(in), {}}), remembered);
    return remembered;
  } catch (const JsonError& error) {
    warn("The remembered accounts are unreadable: " + std::string(error.what()));
    return std::nullopt;
  }
}

// Until then a power cut may leave a file empty, even one that has been renamed since.
bool synchronize(const fs::path& file) {
  const int handle = open(file.c_str(), O_RDONLY);
  const bool safe = handle >= 0 && fsync(handle) == 0;
  if (handle >= 0) close(handle);
  return safe;
}

// A guest's only key stands in it.
fs::path copyOf(const fs::path& file) {
  return file.string() + ".copy";
}

void write(const fs::path& file, const std::string& text) {
  const fs::path fresh = file.string() + ".new";
  std::error_code error;
  {
    std::ofstream out(fresh, std::ios::binary);
    fs::permissions(fresh, fs::perms::owner_read | fs::perms::owner_write, error);
    out << text;
    out.close();
    if (!out || !synchronize(fresh)) {
      return warn("The accounts can't be remembered: " + fresh.string());
    }
  }
  fs::rename(fresh, file, error);
  if (error) warn("The accounts can't be remembered: " + error.message());
}

}  // namespace

std::string RememberedAccount::label() const {
  return account.name.empty() ? "游客" + std::to_string(account.guest) : account.name;
}

LoginModel::LoginModel(fs::path file, std::string server)
    : file_(std::move(file)), accounts_(remembered_[std::move(server)]) {
  auto known = read(file_);
  if (!known) known = read(copyOf(file_));
  if (!known) return;
  for (auto& [server, accounts] : *known) remembered_[server] = std::move(accounts);
}

void LoginModel::remember(RememberedAccount account, bool tellScreens) {
  const auto isSame = [&](const RememberedAccount& known) {
    return known.token == account.token || known.label() == account.label();
  };
  // Another account that has played elsewhere. A new one begins in the district that was chosen.
  const bool isOther = accounts_.empty() || !isSame(accounts_.front());
  if (isOther && account.account.district != 0) chosen_ = 0;
  std::erase_if(accounts_, isSame);
  accounts_.insert(accounts_.begin(), std::move(account));
  // Drops the oldest named accounts. Guests stay: their token is the only way into the account.
  size_t named = 0;
  std::erase_if(accounts_, [&](auto& known) {
    return !known.account.name.empty() && ++named > kMostNamedAccounts;
  });
  save();
  if (tellScreens) changed_();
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

void LoginModel::rememberDistrict() {
  if (!account() || !district()) return;
  RememberedAccount now = *account();
  now.account.district = district()->number;
  remember(std::move(now));
}

void LoginModel::save() const {
  std::string text;
  Fields::append(text, remembered_);
  write(file_, text);
  write(copyOf(file_), text);
}
