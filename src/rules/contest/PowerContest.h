#pragma once

#include "rules/Ladder.h"

// A contest for growth in a district's first two weeks: an award for each threshold of power, and
// for the ten strongest in the end.

struct PowerMilestone {
  static constexpr const char* table = "fightpower_award";

  int id = 0;
  int64_t power = 0;
  AwardList award;
  std::string title;

  static constexpr auto order = &PowerMilestone::power;
  static PowerMilestone read(const Record& record);
};

struct PowerContest {
  static constexpr const char* section = "power_contest";
  Period run = 0;
  int64_t best = 0;  // highest power in this run
  Time measured = 0;
  void fields(auto& f) { f("run", run), f("best", best), f("measured", measured); }
};

extern const TimedEvent powerContest;
extern const Ladder<PowerMilestone> powerMilestones;
