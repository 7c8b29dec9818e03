#pragma once

#include "rules/AwardEntry.h"
#include "rules/Record.h"
#include "rules/Refusal.h"

// How far a player has come in the novice guide.
struct Guide {
  static constexpr const char* section = "guide";
  static constexpr int finished = -1;
  static constexpr int firstTanks = 2;  // the last step before the main city: pays the first tanks

  int step = 0;
  void fields(auto& f) { f("step", step); }

  // Steps are finished one after the other.
  bool hasPassed(int other) const { return step == finished || step > other; }
};

constexpr Refusal notThisGuideStep{1206};

// One row of `new_user_guide`.
struct GuideStep {
  static constexpr const char* table = "new_user_guide";
  int id = 0;
  int next = Guide::finished;
  AwardList award;
  static GuideStep read(const Record& record) {
    return {
        .id = record.id(), .next = record.integer("next_step_id"), .award = record.awards("award")};
  }
};
