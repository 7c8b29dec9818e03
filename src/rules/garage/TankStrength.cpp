#include "rules/garage/TankStrength.h"

#include "rules/TankModel.h"
#include "rules/data/Tables.h"
#include "rules/garage/Advancement.h"
#include "rules/garage/Armament.h"
#include "rules/garage/Crew.h"
#include "rules/garage/Equipment.h"
#include "rules/garage/MilitaryRank.h"
#include "rules/garage/TankSet.h"
#include "rules/garage/Technology.h"
#include "rules/garage/WarSoul.h"
#include "rules/legion/LegionClub.h"

namespace {

constexpr int64_t starUpBonus = 100;  // thousandths of attack, defence and hit points

enum class For {
  Tank,
  Carrier,  // another tank can have it instead
  All,      // the same for all tanks of the player
};

// What strengthens a tank besides itself, and how players call it.
constexpr struct {
  const char* name;
  Attributes (*of)(const Tables&, const Player&, TankId);
  For whom;
} sharedBonuses[] = {
    {"装备", equipmentOf, For::Carrier},
    {"合金", alloysOf, For::Carrier},
    {"科技", technologyBonus, For::All},
    {"武装", armamentBonus, For::Tank},
    {"乘员", crewBonus, For::Carrier},
    {"军魂", soulBonus, For::Tank},
    {"军衔", rankBonus, For::All},
    {"军团技能", legionBonus, For::All},
    {"坦克成就", setBonus, For::All},
    {"战车图鉴", catalogueBonus, For::All},
    {"乘员图鉴", crewCatalogueBonus, For::All},
};

Attributes bonusForAll(const Tables& tables, const Player& player) {
  Attributes sum;
  for (const auto& bonus : sharedBonuses) {
    if (bonus.whom == For::All) sum += bonus.of(tables, player, {});
  }
  return sum;
}

Attributes ownAttributes(const TankModel& model, const OwnedTank& state) {
  Attributes own = model.initial;
  for (const auto type : {AttributeType::Attack, AttributeType::Defence, AttributeType::Hp}) {
    own[type] += model.perLevel[type] * (state.level - 1);
    own[type] = own[type] * reformFactor(state.reforms) / 1000;
  }
  return own;
}

Attributes attributesBeside(const Attributes& forAll, const Tables& tables, const Player& player,
                            TankId tank, const OwnedTank& state, TankId carrier) {
  Attributes sum = forAll + ownAttributes(tables.of<TankModel>().at(tank), state) +
                   advanceBonus(tables, tank, state.advance);
  for (const auto& bonus : sharedBonuses) {
    if (bonus.whom == For::All) continue;
    sum += bonus.of(tables, player, bonus.whom == For::Carrier ? carrier : tank);
  }
  for (const auto type :
       {AttributeType::AttackPercent, AttributeType::DefencePercent, AttributeType::HpPercent}) {
    sum[type] += starUpBonus * sum[AttributeType::StarUp];
  }
  return sum.total();
}

}  // namespace

Attributes attributesOf(const Tables& tables, const Player& player, TankId tank) {
  return attributesOf(tables, player, tank, player.get<Garage>().tanks.at(tank));
}

Attributes attributesOf(const Tables& tables, const Player& player, TankId tank,
                        const OwnedTank& state) {
  return attributesWith(tables, player, tank, state, tank);
}

Attributes attributesWith(const Tables& tables, const Player& player, TankId tank,
                          const OwnedTank& state, TankId other) {
  return attributesBeside(bonusForAll(tables, player), tables, player, tank, state, other);
}

std::vector<StrengthSource> sourcesOf(const Tables& tables, const Player& player, TankId tank) {
  const OwnedTank& state = player.get<Garage>().tanks.at(tank);
  std::vector<StrengthSource> sources{
      {"战车", ownAttributes(tables.of<TankModel>().at(tank), state)},
      {"进阶", advanceBonus(tables, tank, state.advance)}};
  for (const auto& bonus : sharedBonuses)
    sources.push_back({bonus.name, bonus.of(tables, player, tank)});
  return sources;
}

int starOf(const Tables& tables, TankId tank, const OwnedTank& state) {
  const int64_t gained = advanceBonus(tables, tank, state.advance)[AttributeType::StarUp];
  return tables.of<TankModel>().at(tank).star + static_cast<int>(gained);
}

Formation formationOf(const Tables& tables, const Player& player) {
  return formationOf(tables, player, player.get<Garage>().formation);
}

Formation formationOf(const Tables& tables, const Player& player, const TankPlaces& places) {
  const Garage& garage = player.get<Garage>();
  const Attributes forAll = bonusForAll(tables, player);
  Formation formation;
  for (size_t slot = 0; slot < formationSlots; ++slot) {
    const TankId tank = places[slot];
    if (tank == TankId{}) continue;
    const TankModel& model = tables.of<TankModel>().at(tank);
    const OwnedTank& state = garage.tanks.at(tank);
    formation[slot] =
        Fighter{.tank = tank,
                .type = model.type,
                .quality = model.quality,
                .level = state.level,
                .commonSkill = model.commonSkill,
                .compatSkill = model.compatSkill,
                .talent = model.talent,
                .attributes = attributesBeside(forAll, tables, player, tank, state, tank),
                .firstRoundCover = perkOf(tables, player, MilitaryRank::Perk::FirstRoundCover)};
  }
  return formation;
}

int64_t fightPower(const Attributes& a) {
  using enum AttributeType;
  const int64_t force = 2 * (a[Attack] + a[Defence]) + a[Hp] / 5;
  // Each rate counts for about as much as it helps to win.
  const int64_t rates = 2 * (a[Penetration] + a[PenetrationResistance]) +
                        (a[Hit] + a[Dodge] + a[Critical] + a[Resistance]) * 3 / 10 +
                        a[CriticalDamage] / 50 + 6 * a[Morale];
  return force * (1000 + rates) / 1000;
}

int64_t fightPower(const Formation& formation) {
  int64_t power = 0;
  for (const auto& fighter : formation) {
    if (fighter) power += fightPower(fighter->attributes);
  }
  return power;
}
