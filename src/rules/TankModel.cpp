/*
 * Gives tank classes their Chinese names and builds a TankModel from a row of its table.
 */
#include "rules/TankModel.h"

#include <array>

// Goes with the extern template in the header, which spares the other files from instantiating it
// themselves.
template class Table<TankModel>;

const char* nameOf(TankClass type) {
  // Indexed by TankClass, so the order must follow the enum. A number beyond Boss makes at()
  // throw.
  static constexpr std::array names = {"", "轻型坦克", "中型坦克", "重型坦克", "自行火炮", "首领"};
  return names.at(static_cast<size_t>(type));
}

TankModel TankModel::read(const Record& r) {
  TankModel tank{
      .id = r.id<TankId>(),
      .name = r.text("name"),
      .nation = r.text("nation"),
      .type = r.integer<TankClass>("type"),
      .quality = r.integer<QualityType>("quality"),
      .star = r.integer("star"),
      .initial = {r.integer("attack"), r.integer("defense"), r.integer("blood")},
      .perLevel = {r.integer("grow_attack"), r.integer("grow_defense"), r.integer("grow_blood")}};
  using enum AttributeType;
  // The row has growth columns only for attack, defense and blood, so these five are given for
  // level 1 alone.
  tank.initial[Penetration] = r.integer("wear");
  tank.initial[PenetrationResistance] = r.integer("anti_wear");
  tank.initial[Hit] = r.integer("hit");
  tank.initial[Dodge] = r.integer("dodge");
  tank.initial[Critical] = r.integer("crit");
  tank.commonSkill = r.integer<SkillId>("common_skill_id");
  tank.compatSkill = r.integer<SkillId>("compat_skill_id");
  tank.talent = r.integer<TalentId>("talent_id");
  tank.catalogueType = r.integer<AttributeType>("tujian_type");
  tank.catalogueAmount = r.integer("tujian_val");
  tank.history = r.text("desc");
  return tank;
}
