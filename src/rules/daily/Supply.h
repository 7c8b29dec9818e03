#pragma once

#include "rules/AwardEntry.h"
#include "rules/Ids.h"
#include "rules/Player.h"
#include "rules/Refusal.h"
#include "rules/Time.h"
#include "rules/data/Record.h"

// Headquarters sends supplies: so many a day for nothing, further ones for diamonds.
constexpr int freeSupplies = 20, mostSupplies = 100;
constexpr int64_t forcedSupplyPrice = 2;
constexpr int supplyHour = 5;  // the hour when the day's supplies come back

constexpr int64_t expOfSupply(int commanderLevel) {
  return 5 * commanderLevel;
}
constexpr int64_t silverOfSupply(int commanderLevel) {
  return 300 * commanderLevel;
}

struct SupplyState {
  static constexpr const char* section = "supply";
  DailyCountFrom<supplyHour> taken;
  void fields(auto& f) { f("taken", taken); }
};

// How much a supply brings, in percent: now and then it is more.
struct SupplyYield {
  int weight;
  int percent;
};
constexpr SupplyYield supplyYields[] = {{80, 100}, {15, 200}, {5, 300}};
constexpr int rarePercent = 300;

// A tank that the driver of the day's supplies tells of.
struct SupplyStory {
  static constexpr const char* table = "supply_story";
  int id = 0;
  TankId tank{};
  std::string story;
  static SupplyStory read(const Record& r) {
    return {r.id(), r.integer<TankId>("tank_id"), r.text("story")};
  }
};

constexpr Refusal noSuppliesLeft{2701};

inline int suppliesTaken(const Player& player, Time now) {
  return player.get<SupplyState>().taken.today(now);
}
inline int64_t supplyPrice(const Player& player, Time now) {
  return suppliesTaken(player, now) < freeSupplies ? 0 : forcedSupplyPrice;
}
