#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "rules/Attempts.h"
#include "rules/Offer.h"
#include "rules/Player.h"
#include "rules/Time.h"
#include "rules/contest/Duel.h"

// Cross-server play: commanders of all districts fight each other for the places of the day. Places
// and wins bring points for packs, and a player who opens a pack also gives something to their
// whole district.

// The points are an item of the depot.
constexpr AwardEntry crossPoints(int64_t count) {
  return {count, AwardType::Item, 102};
}

// A pack, a row of `intershop`.
struct CrossPack {
  static constexpr const char* table = "intershop";

  int id = 0;  // the same as its item's
  int sort = 0;
  std::string title, effect;
  int level = 0;  // lowest commander level that gets its welfare
  int64_t price = 0;
  AwardList award, welfare;

  static constexpr auto order = &CrossPack::sort;
  static CrossPack read(const Record& record);
};
extern const Shop crossShop;

// What a place brings. Those beyond the table get as much as its last one.
AwardList crossAwardOf(const Tables& tables, int64_t place);

constexpr int crossHour = 21;  // the hour when the day's places are paid

// A bet on another commander, with the place on which they stood then.
struct CrossBet {
  DayNumberFrom<crossHour> day;
  std::string name;
  int64_t place = 0;
  int64_t contender = 0;  // of the ranking: other districts may have the same name
  void fields(auto& f) {
    f("day", day), f("name", name), f("place", place), f("contender", contender);
  }
};
constexpr int64_t crossBetPlaces = 50;  // bets are taken on the holders of these first places
constexpr int64_t crossBetPrice = 200;  // silver for each level of the commander
// What a bet pays if its candidate ends on this place; 0: on none of those that can be backed.
AwardList crossBetAward(const Tables& tables, const CrossBet& bet, int64_t place);

struct CrossServer {
  static constexpr const char* section = "cross_server";

  Attempts attempts;
  std::vector<DuelOpponent> offered;
  CrossBet bet;
  int64_t welfareClaimed = 0;           // id of the last gift claimed
  int welfareWaiting = 0;               // number of gifts to be claimed
  DayNumber welfareDay;                 // of the last claim
  std::map<int, int64_t> welfareTaken;  // gifts of that day already claimed, by pack
  void fields(auto& f) {
    f("attempts", attempts), f("offered", offered), f("bet", bet);
    f("welfareClaimed", welfareClaimed), f("welfareWaiting", welfareWaiting);
    f("welfareDay", welfareDay), f("welfareTaken", welfareTaken);
  }
};
extern template struct SectionOf<CrossServer>;

std::optional<Refusal> whyNotCross(const Tables& tables, const Player& player, Time now);
constexpr AttemptTerms crossTerms{
    .free = 5, .price = 20, .hour = crossHour, .whyNotNow = whyNotCross};
constexpr int64_t crossPointsForWin = 5;

// Something that a commander has given to the whole district.
struct WelfareGift {
  int64_t id = 0;
  std::string giver;  // empty for those of several
  int pack = 0;
  Time time = 0;
  int64_t count = 1;  // of the same kind
  void fields(auto& f) {
    f("id", id), f("giver", giver), f("pack", pack), f("time", time), f("count", count);
  }
};
constexpr int64_t welfareDays = 7;  // on which it can be claimed
AwardList welfareOf(const Tables& tables, const WelfareGift& gift);

constexpr Refusal betPlaced{4121};
constexpr Refusal notInRanking{4122};
constexpr Refusal noWelfare{4123};

std::optional<Refusal> whyNotBet(const Tables& tables, const Player& player, Time now);
