#pragma once

#include <array>
#include <string>

#include "rules/Ids.h"
#include "rules/battle/Battle.h"
#include "rules/data/Tables.h"

// An enemy unit. Every battle mode has its own table of them: tables.of<Monster>("arena_monster").
struct Monster {
  static constexpr const char* table = "monster";
  static constexpr const char* otherTables = "_monster";

  UnitId id{};
  std::string name;
  Fighter fighter;

  static Monster read(const Record& record);
};
extern template class Table<Monster>;

// The units in the formation slots 1 to 6 of a stage; 0 is an empty slot.
using EnemySlots = std::array<UnitId, formationSlots>;

EnemySlots readEnemySlots(const Record& record);
Formation formationOf(const Table<Monster>& monsters, const EnemySlots& slots);
