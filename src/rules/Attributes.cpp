#include "rules/Attributes.h"

#include <utility>

Attributes::Attributes(int64_t attack, int64_t defence, int64_t hp) {
  (*this)[AttributeType::Attack] = attack;
  (*this)[AttributeType::Defence] = defence;
  (*this)[AttributeType::Hp] = hp;
}

Attributes& Attributes::operator+=(const Attributes& more) {
  for (size_t type = 0; type < amounts_.size(); ++type) amounts_[type] += more.amounts_[type];
  return *this;
}

Attributes operator-(Attributes a, const Attributes& b) {
  for (size_t type = 0; type < a.amounts_.size(); ++type) a.amounts_[type] -= b.amounts_[type];
  return a;
}

Attributes Attributes::total() const {
  Attributes result = *this;
  using enum AttributeType;
  for (const auto& [flat, percent] :
       {std::pair(Attack, AttackPercent), std::pair(Defence, DefencePercent),
        std::pair(Hp, HpPercent)}) {
    result[flat] += result[flat] * result[percent] / 1000;
    result[percent] = 0;
  }
  return result;
}

const char* nameOf(AttributeType type) {
  static constexpr std::array<const char*, 17> names = {
      "",     "攻击", "防御",     "生命",     "穿深",     "穿深抵抗", "命中", "闪避",    "暴击率",
      "升星", "士气", "暴击伤害", "攻击加成", "防御加成", "生命加成", "抗暴", "暴伤减免"};
  return names.at(static_cast<size_t>(type));
}

std::string amountText(AttributeType type, int64_t amount) {
  using enum AttributeType;
  switch (type) {
    case Penetration:
    case PenetrationResistance:
      return std::to_string(amount) + "%";
    case Hit:
    case Dodge:
    case Critical:
    case CriticalDamage:
    case AttackPercent:
    case DefencePercent:
    case HpPercent:
    case Resistance:
    case CriticalArmour: {
      const std::string whole = std::to_string(amount / 10);
      return amount % 10 ? whole + "." + std::to_string(amount % 10) + "%" : whole + "%";
    }
    default:
      return std::to_string(amount);
  }
}

std::string gainText(AttributeType type, int64_t amount) {
  return nameOf(type) + ("+" + amountText(type, amount));
}
