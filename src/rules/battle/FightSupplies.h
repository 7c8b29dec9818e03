#pragma once

#include <map>

#include "rules/AwardEntry.h"
#include "rules/Player.h"
#include "rules/Refusal.h"
#include "rules/Time.h"

// Supplies of a fight that the player claims once, or three times over for diamonds.
constexpr int triplesPerDay = 2;
constexpr int triplePrice = 10;
constexpr Time suppliesWait = hours(1);  // then they come by mail, or at the next login

struct FightSupplies {
  static constexpr const char* section = "supplies";

  struct Won {
    AwardList awards;
    Time time = 0;
    void fields(auto& f) { f("awards", awards), f("time", time); }
  };
  std::map<int64_t, Won> waiting;  // by the number of the fight
  DailyCount triples;

  void fields(auto& f) { f("waiting", waiting), f("triples", triples); }
};

constexpr Refusal suppliesClaimed{1006};
constexpr Refusal noTriplesLeft{1007};

inline int triplesLeft(const Player& player, Time now) {
  return triplesPerDay - player.get<FightSupplies>().triples.today(now);
}
