#pragma once

#include <optional>
#include <string>
#include <vector>

#include "rules/Attempts.h"
#include "rules/Offer.h"
#include "rules/Player.h"
#include "rules/TimedEvent.h"
#include "rules/contest/Duel.h"

// The military olympics: a week of duels every four weeks. Wins bring points for the ranking and
// coins for a shop that goes on selling between the games.

extern const TimedEvent olympics, olympicBreak;  // the games, and the weeks between them
extern const Shop olympicShop;
// The games or the break that are on, for each of which the shop has a stock.
std::optional<EventRun> olympicPeriod(const Tables& tables, const auto& playerOrDistrict,
                                      Time now) {
  const auto run = olympics.run(tables, playerOrDistrict, now);
  return run ? run : olympicBreak.run(tables, playerOrDistrict, now);
}
std::string olympicStock(int offer);  // the key of an offer's sales in EventStock

// An item of the depot.
constexpr AwardEntry gladiatorCoins(int64_t count) {
  return {count, AwardType::Item, 101};
}

struct Olympics {
  static constexpr const char* section = "olympics";
  Period run = 0;
  Attempts attempts;
  int64_t points = 0;
  std::vector<DuelOpponent> offered;
  void fields(auto& f) {
    f("run", run), f("attempts", attempts), f("points", points), f("offered", offered);
  }
};
extern template struct SectionOf<Olympics>;

constexpr int olympicLevel = 40;
std::optional<Refusal> whyNotEnterGames(const Tables& tables, const Player& player, Time now);
constexpr AttemptTerms olympicTerms{.free = 5, .price = 20, .whyNotNow = whyNotEnterGames};
constexpr int64_t coinsForWin = 190, coinsForDefeat = 60;

std::optional<Refusal> whyNotCompete(const Tables& tables, const Player& player, Time now);
