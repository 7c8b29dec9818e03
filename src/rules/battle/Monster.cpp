#include "rules/battle/Monster.h"

template class Table<Monster>;

Monster Monster::read(const Record& record) {
  using enum AttributeType;
  Monster monster{.id = record.id<UnitId>(), .name = record.text("name"), .fighter = {}};
  // In the order of the file: this is by far the largest table.
  Fighter& fighter = monster.fighter;
  fighter.level = record.integer("level");
  fighter.type = record.integer<TankClass>("type");
  fighter.quality = record.integer<QualityType>("quality");
  fighter.tank = record.integer<TankId>("icon");
  fighter.attributes[Attack] = record.integer<int64_t>("attack");
  fighter.attributes[Defence] = record.integer<int64_t>("defense");
  fighter.attributes[Hp] = record.integer<int64_t>("blood");
  fighter.attributes[Penetration] = static_cast<int64_t>(record.real("wear"));
  fighter.attributes[PenetrationResistance] = static_cast<int64_t>(record.real("anti_wear"));
  fighter.attributes[Morale] = record.integer("morale");
  fighter.talent = record.integer<TalentId>("talent_id");
  fighter.commonSkill = record.integer<SkillId>("common_skill_id");
  fighter.compatSkill = record.integer<SkillId>("compat_skill_id");
  return monster;
}

EnemySlots readEnemySlots(const Record& record) {
  constexpr std::array fields = {"monster1", "monster2", "monster3",
                                 "monster4", "monster5", "monster6"};
  EnemySlots slots;
  for (size_t slot = 0; slot < slots.size(); ++slot) {
    slots[slot] = record.integer<UnitId>(fields[slot]);
  }
  return slots;
}

Formation formationOf(const Table<Monster>& monsters, const EnemySlots& slots) {
  Formation formation;
  for (size_t slot = 0; slot < formationSlots; ++slot) {
    if (slots[slot] != UnitId{}) formation[slot] = monsters.at(slots[slot]).fighter;
  }
  return formation;
}
