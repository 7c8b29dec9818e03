#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "rules/Ids.h"
#include "rules/Tables.h"

// An enemy unit. Every battle mode has its own table of them: tables.of<Monster>("arena_monster").
struct Monster {
  static constexpr const char* table = "monster";

  UnitId id{};
  std::string name;
  int level = 0;
  int tankClass = 0;  // 0 for none
  int quality = 0;
  TankId tank{};  // whose picture stands for the unit
  int64_t attack = 0;
  int64_t defence = 0;
  int64_t hitPoints = 0;
  double penetration = 0;  // per cent, as its resistance
  double resistance = 0;
  int morale = 0;
  TalentId talent{};
  SkillId commonSkill{};
  SkillId compatSkill{};

  static Monster read(const Record& record);
};

// The units in the formation slots 1 to 6 of a stage; 0 is an empty slot.
using EnemySlots = std::array<UnitId, 6>;

EnemySlots readEnemySlots(const Record& record);
