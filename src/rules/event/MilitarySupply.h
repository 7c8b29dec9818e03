#pragma once

#include "rules/Ladder.h"

// Supply points are earned by tasks, logging in, recharging and in the campaign, and spent in the
// event's shop.
extern const TimedEvent militarySupply;

struct SupplyDrop {
  static constexpr const char* table = "military_supply_drop";
  int id = 0;
  int first = 0, last = 0;  // checkpoints
  int64_t points = 0;
  int percent = 0;  // chance of a drop in each fight
  static SupplyDrop read(const Record& r) {
    return {r.id(), r.integer("min_id"), r.integer("max_id"), r.integer<int64_t>("num"),
            r.integer("weight")};
  }
};
