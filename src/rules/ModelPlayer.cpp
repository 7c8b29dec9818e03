#include "rules/ModelPlayer.h"

#include <algorithm>
#include <iterator>
#include <map>

#include "rules/Advancement.h"
#include "rules/Commander.h"
#include "rules/Equipment.h"
#include "rules/Holdings.h"
#include "rules/TankStrength.h"
#include "rules/Technology.h"

namespace {

// From a commander level on; slots 1 to 3 are the front line.
const std::map<int, TankLine> kTanks = {
    {1, firstTanks},
    {4, {18, 19, 8, 13, 0, 0}},  // and what the first free draws bring
    {7, {18, 19, 9, 13, 16, 0}},
    {10, {18, 19, 14, 13, 16, 12}},
    {20, {18, 22, 14, 13, 20, 12}},
    {28, {25, 29, 14, 13, 26, 12}},
    {38, {25, 29, 30, 31, 26, 38}},
    {55, {47, 29, 30, 51, 26, 38}},
    {75, {47, 53, 50, 51, 89, 38}},
    {95, {47, 53, 50, 51, 89, 98}},
};

// The first of four pieces in a row, one of each part.
const std::map<int, int> kEquipment = {{1, 1},   {24, 9},  {30, 13}, {34, 21},  {44, 25},
                                       {54, 29}, {75, 33}, {95, 37}, {115, 41}, {135, 49}};
constexpr EquipId kNeverWon{4};

const auto& at(const auto& steps, int level) {
  return std::prev(steps.upper_bound(level))->second;
}

struct Habits {
  double tankLevel;  // as a share of the commander's
  double equipLevel;
  double others;
  int advanceLag;  // levels behind what the tank's level allows
  int reformLag;
};

Habits habitsOf(Care care) {
  switch (care) {
    case Care::Careless:
      return {.7, .3, .3, 12, 9};
    case Care::Steady:
      return {.9, .7, .7, 2, 2};
    case Care::Thorough:
      return {1.1, 1.2, 1.2, 0, 0};
  }
  return {};
}

int advanceAt(const Tables& tables, TankId tank, int tankLevel) {
  int advance = 0;
  while (const AdvanceLevel* next = nextAdvance(tables, tank, advance)) {
    if (next->tankLevel > tankLevel) break;
    ++advance;
  }
  return advance;
}

// Crew, alloys, tank sets and armament together, from level 15 on: little at first, about a quarter
// of the whole at level 100.
Attributes otherSources(int level, double share) {
  if (level < 15) return {};
  const auto attack = static_cast<int64_t>(share * level * level * level / 45);
  Attributes sum(attack, attack / 2, attack * 8);
  sum[AttributeType::Penetration] = static_cast<int64_t>(share * level / 4);
  sum[AttributeType::PenetrationResistance] = static_cast<int64_t>(share * level / 6);
  return sum;
}

}  // namespace

const TankLine& tanksAt(int level) {
  return at(kTanks, level);
}

void becomeModel(const Tables& tables, Player& player, int level, Care care,
                 const TankLine& tanks) {
  const Habits habits = habitsOf(care);
  player.edit<Commander>().level = level;
  Garage& garage = player.edit<Garage>() = {};
  Armoury& armoury = player.edit<Armoury>() = {};
  for (size_t slot = 0; slot < tanks.size(); ++slot) {
    const TankId tank{tanks[slot]};
    garage.formation[slot] = tank;
    if (tank == TankId{}) continue;
    const int tankLevel = std::max(1, static_cast<int>(level * habits.tankLevel));
    garage.tanks[tank] = {
        .level = tankLevel,
        .advance = std::max(0, advanceAt(tables, tank, tankLevel) - habits.advanceLag),
        .reforms = std::max(0, (level - 40) / 10 - habits.reformLag)};
    for (int part = 0; part < 4; ++part) {
      const EquipId kind{at(kEquipment, level) + part};
      if (kind == kNeverWon) continue;
      armoury.pieces[PieceId{++armoury.lastPiece}] = {
          .kind = kind, .level = static_cast<int>(level * habits.equipLevel), .tank = tank};
    }
  }
  for (const Technology& technology : tables.of<Technology>()) {
    if (level < technology.openLevel) continue;
    const double share = std::min(1., habits.others);
    player.edit<Laboratory>().technologies[technology.id].level =
        std::max(1, static_cast<int>(share * technologyLevelCap(level)));
  }
}

Formation modelFormation(const Tables& tables, int level, Care care, const TankLine& tanks) {
  Player player;
  becomeModel(tables, player, level, care, tanks);
  Formation formation = formationOf(tables, player);
  for (auto& fighter : formation) {
    if (fighter) fighter->attributes += otherSources(level, habitsOf(care).others);
  }
  return formation;
}
