#pragma once

#include "rules/Ladder.h"

// Counts the supplies that headquarters sends. So many of them earn packs, and each day those who
// took the most gain silver.
struct AssaultPacks {
  static constexpr const char* table = "army_assault_pack";

  int id = 0;
  int times = 0;  // supplies taken in this run
  AwardList award;

  static AssaultPacks read(const Record& r) {
    return {r.id(), r.integer("times"), r.awards("award")};
  }
};

// By places of the ranking: how much the day's supplies bring in the end, in per cent.
struct AssaultEarnings {
  static constexpr const char* table = "army_assault_rank";

  int id = 0;
  int64_t first = 0, last = 0;
  int percent = 100;

  static AssaultEarnings read(const Record& r) {
    return {r.id(), r.integer<int64_t>("rank_min"), r.integer<int64_t>("rank_max"),
            r.integer("earnings")};
  }
};

constexpr int assaultHour = 7;  // the hour when the ranking closes and begins anew

extern const TimedEvent armyAssault;
extern const Ladder<AssaultPacks> assaultPacks;

int64_t suppliesInAssault(const Tables& tables, const Player& player, Time now);
int earningsOfPlace(const Tables& tables, int64_t place);  // in percent
