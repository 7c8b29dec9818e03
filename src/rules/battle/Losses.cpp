#include "rules/battle/Losses.h"

void takeLosses(Formation& formation, const BattleReport& report, Side side) {
  const size_t firstPlace = side == Side::Attacker ? 0 : formationSlots;
  for (size_t slot = 0; slot < formationSlots; ++slot) {
    auto& fighter = formation[slot];
    if (!fighter) continue;
    const int64_t left = report.hp[firstPlace + slot];
    fighter->lostHp = fighter->attributes[AttributeType::Hp] - left;
    if (left == 0) fighter.reset();
  }
}
