#pragma once

#include "rules/TimedEvent.h"
#include "rules/data/Tables.h"

// Spent energy gathers, and can be merged into an award once there is enough.
struct EnergyMerge {
  static constexpr const char* table = "junengpinhe_award";
  int id = 0;
  int weight = 0;
  AwardList award;
  static EnergyMerge read(const Record& r) {
    return {r.id(), r.integer("weight"), r.awards("award")};
  }
};

struct JuNengPinHeModel {
  static constexpr const char* section = "junengpinhe";
  Period run = 0;
  int64_t merges = 0;
  void fields(auto& f) { f("run", run), f("merges", merges); }
};

extern const TimedEvent energyGathering;

constexpr int64_t energyToGatherOne = 5;
int64_t energyOfMerge(const Tables& tables);
int64_t gatheredEnergy(const Tables& tables, const Player& player, const EventRun& run);
std::optional<Refusal> whyNotMergeEnergy(const Tables& tables, const Player& player, Time now);
