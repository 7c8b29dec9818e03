/*
 * Builds a player as somebody of a given commander level would stand, from fixed steps and
 * formulas. becomeModel fills the commander, garage and armoury first, since the crew, souls and
 * alloys that follow are fitted to the formation and pieces found there. Care scales the result:
 * habitsOf turns it into shares and lags, and the later helpers get a lowered level.
 * modelFormation does all this to a temporary player and returns only the formation.
 */
#include "rules/ModelPlayer.h"

#include <algorithm>
#include <iterator>
#include <map>

#include "rules/Advancement.h"
#include "rules/Commander.h"
#include "rules/Crew.h"
#include "rules/Equipment.h"
#include "rules/Holdings.h"
#include "rules/MilitaryRank.h"
#include "rules/Tally.h"
#include "rules/TankSet.h"
#include "rules/TankStrength.h"
#include "rules/Technology.h"
#include "rules/WarSoul.h"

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
// The last piece of the first row, 1 to 4, so below level 24 each tank gets three pieces.
constexpr EquipId kNeverWon{4};

// Takes the step with the highest key not above the level: for 30 in kTanks, upper_bound finds 38
// and prev goes back to 28. Both tables start at 1; a lower level would step before the beginning.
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

// Counts the advances that the tank's level allows, stopping at the first that asks for more or
// when there is no next one.
int advanceAt(const Tables& tables, TankId tank, int tankLevel) {
  int advance = 0;
  while (const AdvanceLevel* next = nextAdvance(tables, tank, advance)) {
    if (next->tankLevel > tankLevel) break;
    ++advance;
  }
  return advance;
}

// What the crew of every tank, war souls, ranks, sets, the catalogue and alloys have come to by a
// level, as in the lives that tools/balance lives.

void seatCrew(const Tables& tables, Player& player, int level) {
  // The lines of five qualities from which the draws bring most, by seat.
  static constexpr std::array lines = {28, 33, 38, 43, 48};
  constexpr int lowest = 12;
  if (level < lowest) return;
  auto& barracks = player.edit<Barracks>() = {};
  const int quality = level < 25 ? 1 : level < 40 ? 2 : level < 60 ? 3 : 4;
  for (const TankId tank : player.get<Garage>().formation) {
    if (tank == TankId{}) continue;
    for (const int line : lines) {
      const CrewKind& kind = tables.of<CrewKind>().at(CrewId{line + quality - 1});
      barracks.crew[PieceId{++barracks.lastMember}] = {
          .kind = kind.id,
          .exp = tables.of<CrewLevel>().at(1 + level / 10).total(kind),
          .tank = tank};
    }
  }
  for (const CrewKind& kind : tables.of<CrewKind>()) {
    if (static_cast<int>(kind.quality) <= quality) barracks.known.insert(kind.id);
  }
}

void mountSouls(const Tables& tables, Player& player, int level) {
  auto& souls = player.edit<WarSouls>() = {};
  for (const TankId tank : player.get<Garage>().formation) {
    for (size_t slot = 0; tank != TankId{} && slot < SoulSlots{}.size(); ++slot) {
      if (level < openLevelOfSlot(slot)) continue;
      MountedSoul& soul = souls.mounted[tank][slot];
      // One raise when the slot opens and one more for each 4 levels since: 9 levels later,
      // `steps` runs through 2, 1 and 0.
      for (int steps = (level - openLevelOfSlot(slot)) / 4; steps >= 0; --steps) {
        const MountedSoul next = nextSoul(tables, slot, soul);
        // Kind 0 stands for no further soul, so the mounted one stays.
        if (next.kind != 0) soul = next;
      }
    }
  }
}

void collect(const Tables& tables, Player& player, int level) {
  auto& tanks = player.edit<Collection>().tanks = {};
  for (const TankModel& tank : tables.of<TankModel>()) {
    if (static_cast<int>(tank.id) < level) tanks.insert(tank.id);
  }
  auto& stars = player.edit<SetStars>().stars = {};
  if (level < 65) return;
  // The sets that purple iron raises come first.
  for (const int set : {13, 1, 7, 8}) {
    // Level 65 gives 1 star and 85 gives 2, up to highestSetStar.
    stars[SetId{set}] = std::clamp((level - 45) / 20, 1, highestSetStar);
  }
}

void serve(const Tables& tables, Player& player, int level) {
  Career& career = player.edit<Career>() = {};
  while (const MilitaryRank* next = tables.of<MilitaryRank>().find(career.rank + 1)) {
    // Two thirds of the level plus 20, in whole numbers: at level 30, ranks that ask for up to 40
    // are taken. Ranks are climbed one by one, so a gap in their ids ends the climb too.
    if (next->level > level * 2 / 3 + 20) break;
    career.rank = next->id;
  }
}

void fitAlloys(Player& player, int level) {
  if (level < 50) return;
  // Alloy 1 from level 50, 2 from 70, and 6 from 150 on.
  const int alloy = std::clamp((level - 30) / 20, 1, 6);
  for (auto& [id, piece] : player.edit<Armoury>().pieces) piece.alloys = {alloy, alloy, alloy};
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
    // The lags come off what the level allows, with 0 as the lowest result: at level 80 the
    // reforms are 4 for Thorough, 2 for Steady and 0 for Careless.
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
    // Thorough's 1.2 is cut to 1, so the share can't lift a technology above its cap.
    const double share = std::min(1., habits.others);
    player.edit<Laboratory>().technologies[technology.id].level =
        std::max(1, static_cast<int>(share * technologyLevelCap(level)));
  }
  // Who makes less of it all stands where others stood some levels before.
  const int reached = static_cast<int>(level * std::min(1., .55 + .5 * habits.others));
  // The share in `reached` comes to .7 for Careless, .9 for Steady and 1 for Thorough.
  seatCrew(tables, player, reached);
  mountSouls(tables, player, reached);
  collect(tables, player, reached);
  serve(tables, player, reached);
  fitAlloys(player, reached);
}

Formation modelFormation(const Tables& tables, int level, Care care, const TankLine& tanks) {
  Player player;
  becomeModel(tables, player, level, care, tanks);
  return formationOf(tables, player);
}
