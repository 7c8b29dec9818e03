#pragma once

#include <optional>
#include <string>

#include "rules/Ids.h"
#include "rules/battle/Monster.h"
#include "rules/data/Tables.h"

// A stage of the campaign.
struct Checkpoint {
  static constexpr const char* table = "checkpoint";
  static constexpr const char* otherTables = "checkpoint/";

  struct Drop {
    AwardList award;
    int chance = 0;  // in thousandths
  };

  CheckpointId id{};
  SceneId scene{};
  int position = 0;      // in its scene, from 1
  bool isFinal = false;  // the last one of its scene
  std::string name;
  std::string story;
  std::string signature;
  int picture = 0;
  int background = 0;
  int level = 0;
  int64_t exp = 0;
  int64_t firstExp = 0;  // for the first win
  AwardList award;
  AwardList firstAward;
  std::optional<Drop> drop;
  CheckpointId next{};  // after the last checkpoint an id that doesn't exist
  EnemySlots enemies{};

  std::string number() const;  // as players know it: "36-15"

  static Checkpoint read(const Record& record);
};
extern template class Table<Checkpoint>;

// In their order; the last one is the scene's final checkpoint.
const Table<Checkpoint>& checkpointsOf(const Tables& tables, SceneId scene);
