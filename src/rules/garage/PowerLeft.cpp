#include "rules/garage/PowerLeft.h"

#include "rules/garage/TankStrength.h"

int64_t powerLeft(const Formation& formation) {
  int64_t power = 0;
  for (const auto& fighter : formation) {
    if (!fighter) continue;
    const int64_t full = fighter->attributes[AttributeType::Hp];
    const auto left = static_cast<double>(full - fighter->lostHp) / static_cast<double>(full);
    power += static_cast<int64_t>(static_cast<double>(fightPower(fighter->attributes)) * left);
  }
  return power;
}
