/*
 * Takes the model formation of a level and scales each fighter's attack, defence and hit points by
 * the ratio of the wanted power to the model's.
 */
#include "rules/Duel.h"

#include "rules/ModelPlayer.h"
#include "rules/TankStrength.h"

Formation duelFormation(const Tables& tables, int level, int64_t power) {
  using enum AttributeType;
  Formation formation = modelFormation(tables, level, Care::Steady, tanksAt(level));
  const int64_t model = std::max<int64_t>(1, fightPower(formation));
  for (auto& fighter : formation) {
    if (!fighter) continue;
    for (const AttributeType type : {Attack, Defence, Hp}) {
      auto& amount = fighter->attributes[type];
      // Multiplied before dividing, or the whole-number ratio would lose its fraction.
      amount = std::max<int64_t>(1, amount * power / model);
    }
  }
  return formation;
}
