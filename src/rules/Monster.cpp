/*
 * Turns table records into battle units and enemy formations. readEnemySlots takes a stage's six
 * unit ids from its record; formationOf then looks them up in the monster table it is given and
 * puts each fighter into the same slot, so the order of the fields decides the place in battle.
 */
#include "rules/Monster.h"

Monster Monster::read(const Record& record) {
  using enum AttributeType;
  Attributes attributes;
  attributes[Attack] = record.integer<int64_t>("attack");
  attributes[Defence] = record.integer<int64_t>("defense");
  attributes[Hp] = record.integer<int64_t>("blood");
  // The cast drops the fraction: 12.7 becomes 12.
  attributes[Penetration] = static_cast<int64_t>(record.real("wear"));
  attributes[PenetrationResistance] = static_cast<int64_t>(record.real("anti_wear"));
  attributes[Morale] = record.integer("morale");
  return {.id = record.id<UnitId>(),
          .name = record.text("name"),
          .fighter = {.tank = record.integer<TankId>("icon"),
                      .type = record.integer<TankClass>("type"),
                      .quality = record.integer<QualityType>("quality"),
                      .level = record.integer("level"),
                      .commonSkill = record.integer<SkillId>("common_skill_id"),
                      .compatSkill = record.integer<SkillId>("compat_skill_id"),
                      .talent = record.integer<TalentId>("talent_id"),
                      .attributes = attributes}};
}

EnemySlots readEnemySlots(const Record& record) {
  constexpr std::array fields = {"monster1", "monster2", "monster3",
                                 "monster4", "monster5", "monster6"};
  EnemySlots slots;
  for (size_t slot = 0; slot < slots.size(); ++slot) {
    // `monster1` goes to index 0 and `monster6` to index 5.
    slots[slot] = record.integer<UnitId>(fields[slot]);
  }
  return slots;
}

Formation formationOf(const Table<Monster>& monsters, const EnemySlots& slots) {
  Formation formation;
  for (size_t slot = 0; slot < formationSlots; ++slot) {
    // An empty slot is not looked up and keeps its default. The loop runs to formationSlots, which
    // mustn't exceed the six entries of EnemySlots.
    if (slots[slot] != UnitId{}) formation[slot] = monsters.at(slots[slot]).fighter;
  }
  return formation;
}
