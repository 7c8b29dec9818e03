#include "rules/Monster.h"

Monster Monster::read(const Record& record) {
  return {.id = record.id<UnitId>(),
          .name = record.text("name"),
          .level = record.integer("level"),
          .tankClass = record.integer("type"),
          .quality = record.integer("quality"),
          .tank = record.integer<TankId>("icon"),
          .attack = record.integer<int64_t>("attack"),
          .defence = record.integer<int64_t>("defense"),
          .hitPoints = record.integer<int64_t>("blood"),
          .penetration = record.real("wear"),
          .resistance = record.real("anti_wear"),
          .morale = record.integer("morale"),
          .talent = record.integer<TalentId>("talent_id"),
          .commonSkill = record.integer<SkillId>("common_skill_id"),
          .compatSkill = record.integer<SkillId>("compat_skill_id")};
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
