#pragma once

#include <set>
#include <string>

#include "rules/data/Sections.h"
#include "rules/legion/Legion.h"

// The escort: a convoy with the legion's goods is on the road for a while, guarded by the player
// and a comrade. Others may rob it of a part. It belongs to the player, who keeps it when changing
// the legion meanwhile.

struct EscortGoods {
  static constexpr const char* table = "legion_escort_goods";
  int id = 0;
  std::string name;
  int weight = 0;  // 0: only bought, never drawn
  AwardList award;
  static EscortGoods read(const Record& record);
};

constexpr int escortsADay = 2, robberiesADay = 2;
constexpr Time escortTime = minutes(30);
constexpr int64_t newGoodsPrice = 20, bestGoodsPrice = 180;  // diamonds
constexpr int mostRobberies = 2;                             // of one convoy
constexpr int64_t lootOf(int64_t silver) {
  return silver * 15 / 100;
}

struct Escort {
  static constexpr const char* section = "escort";

  int goods = 0;  // loaded or on the road; 0 before the first look
  DailyCount sent, robberies;

  // When the convoy arrives; 0 if none is on the road.
  Deadline arrival;
  int64_t silver = 0;  // in the convoy at the start
  int64_t lost = 0;
  int robbed = 0;              // number of robberies so far
  std::set<PlayerId> robbers;  // each robs a convoy only once
  PlayerId partner{};
  std::string partnerName;

  // Computer commanders whose convoys the player has robbed in that hour.
  int64_t robbedHour = 0;
  std::set<PlayerId> victims;

  bool isOnRoad() const { return arrival != 0; }
  void fields(auto& f) {
    f("goods", goods), f("sent", sent), f("robberies", robberies), f("arrival", arrival);
    f("silver", silver), f("lost", lost), f("robbed", robbed), f("partner", partner);
    f("partnerName", partnerName), f("robbedHour", robbedHour), f("victims", victims);
    f("robbers", robbers);
  }
};
extern template struct SectionOf<Escort>;

// Another player's convoy, as shown to those who may rob it.
struct Convoy {
  PlayerId owner{};
  std::string name, legion, partner;
  int head = 1, level = 1;
  int goods = 1;
  int64_t loot = 0, power = 0;
  int odds = 0;  // how many of a hundred such robberies the player wins
  Time arrival = 0;
  void fields(auto& f) {
    f("owner", owner), f("name", name), f("legion", legion), f("partner", partner);
    f("head", head), f("level", level), f("goods", goods), f("loot", loot), f("power", power);
    f("odds", odds), f("arrival", arrival);
  }
};

constexpr Refusal noEscortsLeft{4350};
constexpr Refusal convoyOnRoad{4351};
constexpr Refusal noRobberiesLeft{4352};
constexpr Refusal convoyGone{4353};
constexpr Refusal bestGoodsLoaded{4355};

std::optional<Refusal> whyNotSendConvoy(const Player& player, Time now);
std::optional<Refusal> whyNotRob(const Player& player, Time now);
// Draws other goods, or buys the best ones.
std::optional<Refusal> whyNotLoad(const Tables& tables, const Player& player, bool best, Time now);
const EscortGoods& bestGoods(const Tables& tables);
// Whether a draw can bring goods that are worth more than those loaded.
bool mayDrawBetterGoods(const Tables& tables, const Player& player);
