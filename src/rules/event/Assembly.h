#pragma once

#include "rules/TimedEvent.h"
#include "rules/data/Tables.h"

// The troops assemble in twenty steps. Energy that is spent anywhere leads to the next one, and
// diamonds lead there at once. Each step pays silver and a drawn award, now and then twice.
struct AssemblyStep {
  static constexpr const char* table = "assembly";
  int id = 0;
  int64_t energy = 0, silver = 0, diamonds = 0;
  static AssemblyStep read(const Record& r) {
    return {r.id(), r.integer<int64_t>("energy"), r.integer<int64_t>("silver"),
            r.integer<int64_t>("diamond")};
  }
};

struct AssemblyAward {
  static constexpr const char* table = "assembly_award";
  int id = 0;
  int weight = 0;
  int once = 0, twice = 0;  // weights of getting it once or twice
  AwardList award;
  static AssemblyAward read(const Record& r) {
    return {r.id(), r.integer("weight"), r.integer("weight1"), r.integer("weight2"),
            r.awards("award")};
  }
};

struct Assembly {
  static constexpr const char* section = "assembly";
  Period run = 0;
  int steps = 0;       // passed so far
  int64_t energy = 0;  // spent on those steps
  void fields(auto& f) { f("run", run), f("steps", steps), f("energy", energy); }
};

extern const TimedEvent assembly;

// Energy spent since the last step.
int64_t assemblyEnergy(const Player& player, const EventRun& run);
// Null after the last one.
const AssemblyStep* nextStep(const Tables& tables, const Player& player, const EventRun& run);
// Whoever hasn't spent enough energy for the step may pay diamonds.
std::optional<Refusal> whyNotAssemble(const Tables& tables, const Player& player, bool pays,
                                      Time now);
