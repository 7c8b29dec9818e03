#include "rules/battle/Talent.h"

#include "rules/Attributes.h"

std::string Talent::text() const {
  const std::string share = amountText(AttributeType::Hit, amount);
  switch (type) {
    case TalentType::FirstStrike:
      return "首回合伤害提高" + share;
    case TalentType::Fury:
      return "生命低于一半时伤害提高" + share;
    case TalentType::Armour:
      return "受到的伤害降低" + share;
    case TalentType::Toughness:
      return "生命低于一半时受到的伤害降低" + share;
    case TalentType::Repair:
      return "每次行动前恢复" + share + "生命";
    case TalentType::Spirit:
      return "被击中时有" + share + "几率额外获得1点士气";
    case TalentType::Marksman:
      return "暴击率提高" + share;
    case TalentType::Piercing:
      return "攻击无视目标" + share + "防御";
    case TalentType::Hunter:
      return "每击毁一辆战车，伤害提高" + share;
    case TalentType::LastStand:
      return "被击毁时使敌方全体损失" + std::to_string(amount) + "点士气";
  }
  return "";
}

Talent Talent::read(const Record& r) {
  return {.id = r.id<TalentId>(),
          .name = r.text("name"),
          .type = r.integer<TalentType>("type"),
          .amount = r.integer("val")};
}
