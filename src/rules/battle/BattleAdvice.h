#pragma once

#include <array>
#include <string>

#include "rules/ModuleType.h"
#include "rules/data/Record.h"

class Tables;

// What a beaten commander can do to grow stronger, by level.
struct BattleAdvice {
  static constexpr const char* table = "battle_result_link";

  struct Way {
    std::string name;
    ModuleType module;
  };
  int id;
  int lowestLevel, highestLevel;
  std::array<Way, 3> ways;

  static BattleAdvice read(const Record& record);
};

const BattleAdvice& adviceFor(const Tables& tables, int commanderLevel);
