#pragma once

#include <map>
#include <vector>

#include "rules/Ladder.h"
#include "rules/Offer.h"
#include "rules/Recharge.h"

// Events for those who recharge. Tables count in yuan, players' acts in diamonds.
extern const TimedEvent allRecharge, payEveryday, rechargeBonus, rechargeDoyen;

// What the whole district recharges gives everybody an award, and another one to whoever recharged.
struct AllRechargeEntity {
  static constexpr const char* table = "all_recharge";
  int id = 0;
  int64_t need = 0;  // yuan
  AwardList forAll, forRechargers;
  static AllRechargeEntity read(const Record& record);
};
extern const AnyLadder& allRechargeForAll;
extern const AnyLadder& allRechargeForRechargers;
// What the player's district has recharged in this run.
int64_t yuanOfAll(const Player& player, const EventRun& run);

// The first ten places among those who recharge. The last days are for claiming.
struct RechargeDoyenEntity {
  static constexpr const char* table = "recharge_doyen";
  int id = 0;          // the place
  int64_t amount = 0;  // in yuan, that it needs
  AwardList award;
  static RechargeDoyenEntity read(const Record& record);
};

constexpr int doyenClaimDays = 2;
// When claiming begins and recharging no longer counts.
constexpr Time doyenCloses(const EventRun& run) {
  return run.end - days(doyenClaimDays);
}

// Of a district, in the order in which they came to their amounts.
struct Rechargers {
  static constexpr const char* section = "recharge_doyen";
  struct Entry {
    PlayerId player{};
    int64_t diamonds = 0;
    int64_t since = 0;  // which of all recharges brought it there
    void fields(auto& f) { f("player", player), f("diamonds", diamonds), f("since", since); }
  };
  Time run = 0;
  int64_t recharges = 0;
  std::vector<Entry> entries;
  void fields(auto& f) { f("run", run), f("recharges", recharges), f("entries", entries); }
};
// Each gets the best free place whose amount they have reached.
std::map<int, Rechargers::Entry> doyenPlaces(const Tables& tables,
                                             std::vector<Rechargers::Entry> entries);

// On their own row of the ranking.
struct DoyenClaim {
  static constexpr const char* section = "doyen_claim";
  Time run = 0;
  bool claimed = false;
  void fields(auto& f) { f("run", run), f("claimed", claimed); }
};

constexpr Refusal notItsDay{4250};
constexpr Refusal doyenStillOpen{4251};
