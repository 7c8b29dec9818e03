#pragma once

#include <map>
#include <vector>

#include "rules/Ladder.h"
#include "rules/Offer.h"
#include "rules/Recharge.h"

// Events for those who recharge. Tables count in yuan, players' acts in diamonds.
extern const TimedEvent allRecharge, payEveryday, rechargeBonus, rechargeDoyen;

// Once the whole district has recharged enough, everybody gets an award, and those who recharged
// get another one.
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
  int64_t amount = 0;  // yuan needed for it
  AwardList award;
  static RechargeDoyenEntity read(const Record& record);
};

constexpr int doyenClaimDays = 2;
// When claiming begins and recharging no longer counts.
constexpr Time doyenCloses(const EventRun& run) {
  return run.end - days(doyenClaimDays);
}

// The players of a district who recharged, in the order in which they reached their amounts.
struct Rechargers {
  static constexpr const char* section = "recharge_doyen";
  struct Entry {
    PlayerId player{};
    int64_t diamonds = 0;
    int64_t since = 0;  // number of the recharge that reached the amount
    void fields(auto& f) { f("player", player), f("diamonds", diamonds), f("since", since); }
  };
  Period run = 0;
  int64_t recharges = 0;
  std::vector<Entry> entries;
  void fields(auto& f) { f("run", run), f("recharges", recharges), f("entries", entries); }
};
// Each gets the best free place whose amount they have reached.
std::map<int, Rechargers::Entry> doyenPlaces(const Tables& tables,
                                             std::vector<Rechargers::Entry> entries);

// Whether the player has claimed the award of their place.
struct DoyenClaim {
  static constexpr const char* section = "doyen_claim";
  Period run = 0;
  bool settled = false;  // who has won
  bool won = false, claimed = false;
  void fields(auto& f) {
    f("run", run), f("settled", settled), f("won", won), f("claimed", claimed);
  }
};

std::optional<Refusal> whyNotClaimDoyen(const Tables& tables, const Player& player, Time now);

constexpr Refusal notItsDay{4250}, itsDayIsOver{4255};
constexpr Refusal doyenStillOpen{4251};
