#include "server/GiftCode.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <chrono>
#include <cstdio>
#include <fstream>
#include <sstream>

#include "rules/Account.h"
#include "rules/GiftCode.h"
#include "server/Awards.h"
#include "server/Request.h"

namespace {

constexpr int wrongTries = 8;  // per period of RateLimits
constexpr int wrongTriesPerAddress = 40;
// A code for all isn't used up by one address, which may have any number of accounts: some may
// redeem it, more only while it has so many times as many uses left.
constexpr int64_t usesPerAddress = 10, usesForOthers = 9;

bool isCode(const std::string& text) {
  return !text.empty() && text.size() <= longestGiftCode &&
         std::all_of(text.begin(), text.end(), [](unsigned char c) { return std::isalnum(c); });
}

// The first second after that day, in Chinese time; 0 for never.
Time endOf(const std::string& day) {
  int year = 0;
  unsigned month = 0, dayOfMonth = 0;
  if (day == "-") return 0;
  if (std::sscanf(day.c_str(), "%d-%u-%u", &year, &month, &dayOfMonth) != 3) return -1;
  const std::chrono::year_month_day date{std::chrono::year{year}, std::chrono::month{month},
                                         std::chrono::day{dayOfMonth}};
  if (!date.ok()) return -1;
  return startOfDay(std::chrono::sys_days{date}.time_since_epoch().count() + 1);
}

constexpr int64_t mostOfResource = 1'000'000'000, mostObjects = 1000;

// "type:num" or "type:num:id".
AwardEntry awardOf(const Tables& tables, const std::string& word) {
  AwardEntry award;
  int type = 0;
  const char *at = word.data(), *end = at + word.size();
  bool right = true;
  const auto take = [&](auto& number) {
    const auto read = std::from_chars(at, end, number);
    right = right && read.ec == std::errc{} && (read.ptr == end || *read.ptr == ':');
    at = read.ptr + (read.ptr != end);
  };
  take(type);
  take(award.num);
  if (at != end) take(award.id);
  if (!right || at != end || word.back() == ':') throw DataError(word + " is no award");
  award.type = AwardType{type};
  needKind(tables, award);
  if (award.num < 1 || award.num > (isResource(award.type) ? mostOfResource : mostObjects)) {
    throw DataError(word + " is an impossible amount");
  }
  return award;
}

Outcome redeem(Request& request) {
  const int64_t account = request.session().account;
  const PlayerId player = request.playerId();
  const auto code = request.arg<std::string>("code");
  auto& tries = request.rateLimits();
  const std::string byAccount = "code " + std::to_string(account);
  if (!tries.allows(byAccount, wrongTries, request.now()) ||
      !tries.allows("code", request.origin(), wrongTriesPerAddress, request.now())) {
    return tooManyTries;
  }

  bool found = false;
  AwardList awards;
  Time ends = 0;
  int64_t left = 0;
  if (isCode(code)) {
    request.storage().read("SELECT awards, ends, uses FROM gift_code WHERE code = ?", {code},
                           [&](auto& row) {
                             found = true;
                             Fields::read(Json::parse(row.text(0)), awards);
                             ends = row.integer(1);
                             left = row.integer(2);
                           });
  }
  if (!found) {
    tries.add(byAccount, request.now());
    tries.add("code", request.origin(), request.now());
    return unknownCode;
  }
  if (request.storage().find("SELECT 1 FROM redeemed WHERE account = ? AND code = ?",
                             {account, code})) {
    return codeRedeemed;
  }
  if (ends && request.now() >= ends) return codeOver;
  const std::string& network = request.origin().network();
  const int64_t near =
      request.storage()
          .find("SELECT uses FROM redeemed_from WHERE code = ? AND network = ?", {code, network})
          .value_or(0);
  if (near >= usesPerAddress && near * usesForOthers > left) return codeUsedUpNear;
  // Others redeem it at the same time.
  request.storage().write("UPDATE gift_code SET uses = uses - 1 WHERE code = ? AND uses > 0",
                          {code});
  if (!request.storage().changed()) return codeUsedUp;
  request.storage().write("INSERT INTO redeemed VALUES (?, ?) ON CONFLICT DO NOTHING",
                          {account, code});
  if (!request.storage().changed()) return codeRedeemed;
  request.storage().write(
      "INSERT INTO redeemed_from VALUES (?, ?, 1) ON CONFLICT (code, network) DO UPDATE SET "
      "uses = redeemed_from.uses + 1",
      {code, network});
  request.answer("awards", request.credit(player, awards));
  return done;
}

const Feature giftCodes{{"gift_code.redeem", redeem}};

}  // namespace

void readGiftCodes(Storage& storage, const Tables& tables, const std::filesystem::path& file) {
  std::ifstream in(file);
  if (in) storage.lock("gift_code");  // another process may have the same codes in another order
  int number = 0;
  for (std::string line; std::getline(in, line);) {
    ++number;
    if (line.empty() || line[0] == '#') continue;
    std::istringstream words(line);
    std::string code, day;
    int64_t uses = 0;
    words >> code >> uses >> day;
    AwardList awards;
    try {
      if (!isCode(code) || uses < 1 || endOf(day) < 0) throw DataError("no gift code");
      for (std::string word; words >> word;) awards.push_back(awardOf(tables, word));
      if (awards.empty()) throw DataError("a gift code without awards");
    } catch (const DataError& fault) {
      throw std::runtime_error(file.string() + ", line " + std::to_string(number) + ": " +
                               fault.what());
    }
    std::string text;
    Fields::append(text, awards);
    storage.write("INSERT INTO gift_code VALUES (?, ?, ?, ?) ON CONFLICT DO NOTHING",
                  {code, text, uses, endOf(day)});
  }
  storage.commit();
}
