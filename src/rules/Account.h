#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "rules/AwardEntry.h"
#include "rules/Refusal.h"

// The account that is logged in, as the login screens show it.
struct AccountInfo {
  std::string name;       // empty for a guest
  int64_t guest = 0;      // the guest's number
  bool rewarded = false;  // the award for binding the account is paid
  int district = 0;       // the one played last, 0 for none
  void fields(auto& f) {
    f("name", name), f("guest", guest), f("rewarded", rewarded), f("district", district);
  }
};

struct DistrictInfo {
  int number = 0;
  std::string name;
  std::string status;
  int head = 0;  // the portrait of the account's role there, 0 without one
  void fields(auto& f) {
    f("number", number), f("name", name), f("status", status), f("head", head);
  }
};

constexpr Refusal badAccountName{1101};
constexpr Refusal badPassword{1102};
constexpr Refusal accountNameTaken{1103};
constexpr Refusal wrongPassword{1104};
constexpr Refusal tooManyTries{1105};
constexpr Refusal alreadyBound{1106};
constexpr Refusal notBound{1107};
constexpr Refusal rewardTaken{1108};

constexpr Refusal unknownDistrict{1201};
constexpr Refusal badRoleName{1202};
constexpr Refusal roleNameTaken{1203};
constexpr Refusal roleExists{1204};
constexpr Refusal noRole{1205};

// Paid once, when a guest's account gets a name and a password.
AwardList bindReward();

std::optional<Refusal> whyNotAccount(const std::string& name, const std::string& password);
// By these the game itself writes and is written to.
constexpr const char *serviceName = "客服中心", *headquartersName = "盟军司令部";
std::optional<Refusal> whyNotRoleName(const std::string& name);
