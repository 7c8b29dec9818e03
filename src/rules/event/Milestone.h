#pragma once

#include "rules/Ladder.h"

// An award for reaching a number of something in an event. Many tables have such rows.
struct Milestone {
  int id = 0;
  int64_t need = 0;  // the column `times`, `point`, `day`, `cash` or `diamond`
  ModuleType way{};  // `view_id`
  AwardList award;
  static constexpr auto order = &Milestone::need;
  static Milestone read(const Record& record);
};

// Measures a ladder of milestones: how much of an act was counted since the event's run began.
Ladder<Milestone>::Measure countOf(Act act, const TimedEvent& event);
