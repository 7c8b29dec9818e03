/*
 * Builds a formation for an opponent of whom only name, level and power are used: model tanks get
 * the average attributes of the player's own fighters, then attack, defence and hp are scaled
 * towards the opponent's power.
 */
#include "rules/contest/Duel.h"

#include "rules/garage/ModelPlayer.h"
#include "rules/garage/TankStrength.h"

Formation duelFormation(const Tables& tables, const DuelOpponent& opponent, const Formation& own) {
  using enum AttributeType;
  Attributes sum;
  int64_t fighters = 0;
  for (const auto& fighter : own) {
    if (fighter) sum += fighter->attributes, ++fighters;
  }
  // Seeded by name, so the same opponent keeps the same taste.
  const Random taste(seedFrom(opponent.name));
  Formation formation = modelFormation(tables, opponent.level, Care::Steady, taste);
  for (auto& fighter : formation) {
    // Without own fighters the model's attributes stay, which also avoids dividing by 0.
    if (!fighter || fighters == 0) continue;
    for (const AttributeType type :
         {Attack, Defence, Hp, Penetration, PenetrationResistance, Hit, Dodge, Critical, Morale,
          CriticalDamage, Resistance, CriticalArmour}) {
      fighter->attributes[type] = sum[type] / fighters;
    }
  }
  const int64_t same = std::max<int64_t>(1, fightPower(formation));
  for (auto& fighter : formation) {
    if (!fighter) continue;
    for (const AttributeType type : {Attack, Defence, Hp}) {
      auto& amount = fighter->attributes[type];
      // With power 1500 against 1000 an attack of 200 becomes 300.
      amount = std::max<int64_t>(1, amount * opponent.power / same);
    }
  }
  return formation;
}
