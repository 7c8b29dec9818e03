#pragma once

#include <string>

#include "rules/Ids.h"
#include "rules/data/Record.h"

// What a talent does. Amounts are thousandths unless told otherwise.
enum class TalentType : int {
  FirstStrike = 1,  // more damage in the first round
  Fury,             // more damage below half of the hit points
  Armour,           // less damage taken
  Toughness,        // less damage taken below half of the hit points
  Repair,           // regains a share of the full hit points on each turn
  Spirit,           // the chance of one more morale on being hit
  Marksman,         // a higher critical rate
  Piercing,         // ignores a share of the target's defence
  Hunter,           // more damage for each tank it destroyed
  LastStand,        // once destroyed, all enemies lose `amount` morale
};

// What a tank is always good at.
struct Talent {
  static constexpr const char* table = "talent";

  TalentId id;
  std::string name;
  TalentType type;
  int amount;

  std::string text() const;

  static Talent read(const Record& record);
};
