#pragma once

#include <string>

#include "rules/Attributes.h"
#include "rules/Ids.h"
#include "rules/QualityType.h"
#include "rules/data/Record.h"
#include "rules/data/Table.h"

enum class TankClass : int {
  None,
  Light,
  Medium,
  Heavy,
  Gun,  // tank destroyers and self-propelled guns
  Boss,
};
const char* nameOf(TankClass type);

// One model of tank, a row of `tank`.
struct TankModel {
  static constexpr const char* table = "tank";

  TankId id{};
  std::string name{};
  std::string nation{};
  TankClass type{};
  QualityType quality{};
  int star = 0;
  Attributes initial;   // at level 1
  Attributes perLevel;  // gained with each further level
  SkillId commonSkill{};
  SkillId compatSkill{};  // released by morale
  TalentId talent{};
  AttributeType catalogueType{};  // bonus for all tanks once this one was obtained
  int catalogueAmount = 0;
  std::string history{};

  static TankModel read(const Record& record);
};
extern template class Table<TankModel>;
