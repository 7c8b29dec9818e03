#pragma once

#include <string>

#include "rules/battle/Monster.h"

// A stage of the gold bunker, the soul road or the lone hero: a row of `gold_bunker_checkpoint` and
// so on, numbered from 1.
struct SideStage {
  int id = 0;
  std::string name;
  int level = 0;
  int background = 1;
  EnemySlots enemies{};
  AwardList award;       // for each victory
  AwardList firstAward;  // in addition for the first
  AwardList dailyAward;  // each day, while this is the highest stage that the player has cleared

  static SideStage read(const Record& record);
};
