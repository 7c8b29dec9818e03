#pragma once

#include <array>

#include "rules/TimedEvent.h"
#include "rules/data/Tables.h"

// Three mines of blue, purple and orange iron. What a dig brings can be doubled up to ten times:
// each step costs more and may fail, which ends it. All that was found stays the player's.
constexpr int digOutcomes = 10, mostDoublings = 10, digsPerDay = 3;

struct IronMine {
  static constexpr const char* table = "iron_mine_dig";
  int id = 0;
  int64_t price = 0;
  std::array<int, digOutcomes> weights{};
  static IronMine read(const Record& r);

  AwardEntry find(int outcome) const;  // 1 is the best
};

struct IronMineDoubling {
  static constexpr const char* table = "iron_mine_double";
  int id = 0;
  std::array<int64_t, mostDoublings> prices{};
  std::array<int, mostDoublings> chances{};  // in thousandths
  static IronMineDoubling read(const Record& r);
};

struct IronMineDig {
  static constexpr const char* section = "iron_mine_dig";
  Period run = 0;
  DailyCount digs;
  int mine = 0;  // the one whose find can still be doubled, 0 for none
  int doublings = 0;
  int64_t found = 0;  // by the last dig, with its doublings
  void fields(auto& f) {
    f("run", run), f("digs", digs), f("mine", mine), f("doublings", doublings), f("found", found);
  }
};

extern const TimedEvent ironMineDig;
constexpr Refusal noDigsLeft{4253};
constexpr Refusal nothingToDouble{4254};
std::optional<Refusal> whyNotDig(const Tables& tables, const Player& player, const IronMine& mine,
                                 Time now);
std::optional<Refusal> whyNotDouble(const Tables& tables, const Player& player, Time now);
