#pragma once

#include <string>

#include "rules/Ladder.h"

// What players may tell their friends of, and get diamonds for.
struct ShareMilestone {
  static constexpr const char* table = "achieve_share";
  enum class Kind : int { Level = 1, OrangeTank, Power, ArenaPlace, Checkpoint, BunkerFloor };

  int id = 0;
  int sort = 0;
  Kind kind{};
  int64_t need = 0;
  std::string title, desc, message;
  AwardList award;

  static constexpr auto order = &ShareMilestone::sort;
  static ShareMilestone read(const Record& record);
  bool isReached(const Tables& tables, const Player& player) const;
};

extern const TimedEvent achieveShare;
extern const Ladder<ShareMilestone> shareMilestones;
