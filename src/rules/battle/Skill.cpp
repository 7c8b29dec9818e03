#include "rules/battle/Skill.h"

#include <array>

#include "rules/Attributes.h"

namespace {

std::string percent(int thousandths) {
  return amountText(AttributeType::Hit, thousandths);
}

std::string damageText(SkillTarget target, int power) {
  static constexpr std::array targets = {
      "",         "正面目标",   "后排目标",     "生命最低的目标", "攻击最高的目标",
      "一列目标", "一整排目标", "随机两个目标", "全体敌方"};
  return std::string("对") + targets.at(static_cast<size_t>(target)) + "造成" + percent(power) +
         "伤害";
}

std::string effectText(SkillEffect effect, int amount) {
  const std::string number = std::to_string(amount);
  switch (effect) {
    case SkillEffect::None:
      return "";
    case SkillEffect::BreakArmour:
      return "，并使其防御降低" + percent(amount);
    case SkillEffect::Frighten:
      return "，并使其损失" + number + "点士气";
    case SkillEffect::Repair:
      return "，并将伤害的" + percent(amount) + "转为自身生命";
    case SkillEffect::RepairAll:
      return "，并为己方全体恢复" + percent(amount) + "生命";
    case SkillEffect::Inspire:
      return "，并使友军获得" + number + "点士气";
    case SkillEffect::Pierce:
      return "，无视其" + percent(amount) + "防御";
    case SkillEffect::Disable:
      return "，有" + percent(amount) + "几率使其瘫痪一回合";
  }
  return "";
}

}  // namespace

std::string Skill::ordinaryText() const {
  return damageText(target, power);
}

std::string Skill::releasedText() const {
  return damageText(target, power * releasedForce / 1000) + effectText(effect, amount);
}

Skill Skill::read(const Record& r) {
  return {.id = r.id<SkillId>(),
          .name = r.text("name"),
          .target = r.integer<SkillTarget>("target"),
          .power = r.integer("power"),
          .effect = r.integer<SkillEffect>("effect"),
          .amount = r.integer("effect_val")};
}
