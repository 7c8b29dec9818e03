#pragma once

#include <map>
#include <optional>
#include <string>

#include "rules/AwardEntry.h"
#include "rules/Player.h"
#include "rules/Refusal.h"
#include "rules/Time.h"

class Record;

// The player's own figure: what the top of every screen shows.
struct Commander {
  static constexpr const char* section = "commander";

  PlayerId id{};
  std::string name;
  int head = 1;  // the portrait, 1 to 4
  int level = 1;
  int64_t exp = 0;  // gained within this level
  int vip = 0;
  std::map<AwardType, int64_t> resources;  // all but energy
  int64_t energy = 100;
  Time energyTime = 0;  // when `energy` was right; it has recovered since
  DailyCount energyBought;
  Time lastLogin = 0;
  Time created = 0;         // when the role was created
  Time districtOpened = 0;  // when its district opened

  void fields(auto& f) {
    f("id", id), f("name", name), f("head", head), f("level", level), f("exp", exp), f("vip", vip);
    f("resources", resources), f("energy", energy), f("energyTime", energyTime);
    f("energyBought", energyBought), f("lastLogin", lastLogin);
    f("created", created), f("districtOpened", districtOpened);
  }
};
extern template struct SectionOf<Commander>;

constexpr Time energyRecovery = minutes(4);  // time to regain one point

constexpr int64_t energyPerLevel = 20;  // each new level brings it

// What the commander's level allows.
constexpr int energyCap(int level) {
  return 99 + level;
}
constexpr int tankLevelCap(int level) {
  return 10 + 2 * level;
}
constexpr int equipLevelCap(int level) {
  return 10 + 2 * level;
}
constexpr int technologyLevelCap(int level) {
  return 10 + level;
}

// One row of `level`.
struct LevelRow {
  static constexpr const char* table = "level";
  int id = 0;
  int64_t exp = 0;  // needed for the next level
  AwardList award;
  static LevelRow read(const Record& record);
};

int64_t energyOf(const Commander& commander, Time now);
// When the next one will have recovered; none while the energy is full.
std::optional<Time> nextEnergy(const Commander& commander, Time now);

void changeEnergy(Commander& commander, int64_t change, Time now);

// How much of a resource the player holds.
int64_t amountOf(const Player& player, AwardType resource, Time now);

// Short of a resource: 1300 and its code. The client offers to recharge, buy or use instead.
constexpr Refusal shortOf(AwardType resource) {
  return Refusal{1300 + static_cast<int>(resource)};
}
std::optional<Refusal> whyNotPay(const Player& player, AwardType resource, int64_t amount,
                                 Time now);

// The diamonds that today's next energy costs, and what it brings.
int64_t energyPrice(const Commander& commander, Time now);
constexpr int energyPerPurchase = 50;
constexpr Refusal energySoldOut{1341};
std::optional<Refusal> whyNotBuyEnergy(const Player& player, Time now);
