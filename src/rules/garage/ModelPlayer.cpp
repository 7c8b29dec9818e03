/*
 * Builds players of a given level whose strength follows a table of measured standings. A Standing
 * is picked or interpolated for the level and care, its tanks and steps may be varied, and
 * becomeModel then turns its step counts into tanks, equipment, crew, souls, career, skills and
 * collection. Most counts are totals that partOf deals out evenly, while levels are averages that
 * apply to each item in full. modelFormation runs the same path on a temporary player and keeps
 * just the formation.
 */
#include "rules/garage/ModelPlayer.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <string>

#include "rules/Commander.h"
#include "rules/Holdings.h"
#include "rules/Random.h"
#include "rules/Tally.h"
#include "rules/TankModel.h"
#include "rules/garage/Advancement.h"
#include "rules/garage/Alloy.h"
#include "rules/garage/Crew.h"
#include "rules/garage/Equipment.h"
#include "rules/garage/MilitaryRank.h"
#include "rules/garage/TankSet.h"
#include "rules/garage/TankStrength.h"
#include "rules/garage/Technology.h"
#include "rules/garage/WarSoul.h"
#include "rules/legion/Legion.h"
#include "rules/legion/LegionClub.h"

namespace {

constexpr int tanksFielded = int{formationSlots};

// A careless player is as strong as a steady one some levels earlier.
double paceOf(Care care) {
  switch (care) {
    case Care::Careless:
      return .7;
    case Care::Steady:
      return 1;
    case Care::Thorough:
      return 1.35;
  }
  return 1;
}

// Care shifts the level that is looked up, not the player's own: at level 40 a careless player
// gets the standing of level 28, a thorough one that of 54. The caps in becomeModel still go by
// the real level.
Standing standingOf(const Tables& tables, int level, Care care) {
  return standingAt(tables.of<Standing>().rows(),
                    static_cast<int>(std::lround(level * paceOf(care))));
}

// What falls to one of several when steps go round.
int partOf(int steps, int place, int all) {
  // Earlier places get the remainder, and the parts add up to the steps: 8 steps among 6 give 2,
  // 2, 1, 1, 1, 1. all must not be 0.
  return (steps + all - 1 - place) / all;
}

// The first of four pieces in a row, one for each part, by strength.
constexpr std::array firstOfSuits = {1, 5, 9, 13, 17, 21, 25, 29, 33, 37, 41, 49};
// This is the fourth piece of the first suit, so a tank with suit 1 carries three pieces.
constexpr EquipId neverWon{4};

void equip(Armoury& armoury, TankId tank, int suit, int level, int alloy) {
  if (suit == 0) return;
  // Suits count from 1, with 0 for none, hence the - 1. Numbers past the end of the list give the
  // last suit.
  const int first = firstOfSuits.at(std::min(static_cast<size_t>(suit), firstOfSuits.size()) - 1);
  for (int part = 0; part < 4; ++part) {
    const EquipId kind{first + part};
    if (kind == neverWon) continue;
    armoury.pieces[PieceId{++armoury.lastPiece}] = {
        .kind = kind, .level = level, .tank = tank, .alloys = {alloy, alloy, alloy}};
  }
}

// Stops early where the tank has no further advance, so surplus steps are dropped.
int advanceAfter(const Tables& tables, TankId tank, int steps) {
  int advance = 0;
  while (advance < steps && nextAdvance(tables, tank, advance)) ++advance;
  return advance;
}

// A new member is about as strong as one of the quality below with this many levels.
constexpr int crewLevels = 25, crewQualities = 5;

void seatCrew(const Tables& tables, Barracks& barracks, TankId tank, int steps) {
  // The lines of five qualities from which the draws bring most, by seat.
  static constexpr std::array lines = {28, 33, 38, 43, 48};
  if (steps == 0) return;
  // Each quality takes 25 steps: step 25 is level 25 of the lowest quality, step 26 is level 1 of
  // the next. The last quality takes all that remain, so 130 steps ask for level 30 there, limited
  // by the number of level rows.
  const int quality = std::min((steps - 1) / crewLevels, crewQualities - 1);
  const auto& levels = tables.of<CrewLevel>().rows();
  const int level = std::min(steps - quality * crewLevels, static_cast<int>(levels.size()));
  for (const int line : lines) {
    const CrewKind& kind = tables.of<CrewKind>().at(CrewId{line + quality});
    // A member stores experience, not a level, so the level is converted to the total that this
    // kind needs for it.
    barracks.crew[PieceId{++barracks.lastMember}] = {
        .kind = kind.id, .exp = tables.of<CrewLevel>().at(level).total(kind), .tank = tank};
  }
}

SoulSlots soulsAfter(const Tables& tables, int level, int steps) {
  SoulSlots souls;
  // Slots are counted from the first until one is still closed at this level. With none open the
  // loop below doesn't run, so partOf never divides by 0.
  int open = 0;
  while (open < std::ssize(souls) && openLevelOfSlot(static_cast<size_t>(open)) <= level) ++open;
  for (int slot = 0; slot < open; ++slot) {
    MountedSoul& soul = souls[static_cast<size_t>(slot)];
    for (int left = partOf(steps, slot, open); left > 0; --left) {
      const MountedSoul next = nextSoul(tables, static_cast<size_t>(slot), soul);
      // Kind 0 means that nothing follows this soul, and the slot keeps what it has.
      if (next.kind != 0) soul = next;
    }
  }
  return souls;
}

Career careerAfter(const Tables& tables, int level, int steps) {
  Career career;
  // A rank takes 11 steps, ten studies and the promotion. 25 steps lead to rank 3 with 3 studies
  // passed. Exactly 10 leave all studies passed and the promotion still to come. If the next rank
  // is missing or needs a higher level, the steps left over count as at most ten studies.
  for (; steps > studiesOfRank; steps -= studiesOfRank + 1) {
    const MilitaryRank* next = tables.of<MilitaryRank>().find(career.rank + 1);
    if (!next || next->level > level) break;
    career.rank = next->id;
  }
  career.passed = std::min(steps, studiesOfRank);
  return career;
}

// The sets that purple iron raises come first, all of them together.
void raiseSets(const Tables& tables, Player& player, int steps) {
  constexpr int together = 4;
  auto& stars = player.edit<SetStars>().stars = {};
  auto& known = player.edit<Collection>().tanks;
  int place = 0;
  for (const TankSet& set : tables.of<TankSet>()) {
    // Steps used up by the earlier groups of four. A group gets its first star once the groups
    // before it have all of theirs, and within a group the stars go round.
    const int first = place / together * together * highestSetStar;
    const int star = partOf(std::max(0, steps - first), place % together, together);
    ++place;
    if (star == 0) continue;
    // The share of an early group keeps growing with the steps, so it has to be capped.
    stars[set.id] = std::min(star, highestSetStar);
    known.insert(set.tanks.begin(), set.tanks.end());
  }
}

void meet(const Tables& tables, Player& player, int tanks, int crew) {
  auto& known = player.edit<Collection>().tanks;
  for (const TankModel& tank : tables.of<TankModel>()) {
    // The count includes tanks that are known already, so those of the raised sets use up part of
    // it.
    if (std::ssize(known) >= tanks) break;
    known.insert(tank.id);
  }
  std::vector<std::pair<QualityType, CrewId>> all;
  for (const CrewKind& kind : tables.of<CrewKind>()) all.emplace_back(kind.quality, kind.id);
  // Sorts by quality and then by id, so that the crew of the lowest quality value is met first.
  std::ranges::sort(all);
  // Without the limit, resize would append empty entries when more crew is asked for than there
  // is.
  all.resize(std::min(static_cast<size_t>(crew), all.size()));
  auto& met = player.edit<Barracks>().known;
  for (const auto& [quality, id] : all) met.insert(id);
}

// As good as these and for the same lines, none of them twice.
TankLine otherTanks(const Tables& tables, const TankLine& tanks, Random& random) {
  TankLine others{};
  for (size_t slot = 0; slot < tanks.size(); ++slot) {
    if (tanks[slot] == 0) continue;
    const TankModel& model = tables.of<TankModel>().at(TankId{tanks[slot]});
    std::vector<int> alike;
    for (const TankModel& other : tables.of<TankModel>()) {
      const bool isAsGood = other.quality == model.quality && other.star == model.star;
      // Only guns are told apart from the rest; the other classes may replace each other.
      const bool isOfLine = (other.type == TankClass::Gun) == (model.type == TankClass::Gun);
      const int id = static_cast<int>(other.id);
      if (isAsGood && isOfLine && !std::ranges::count(others, id)) alike.push_back(id);
    }
    // The tank to be replaced is a candidate too. As long as the given tanks differ from each
    // other, earlier slots can't use up all that are alike, and there is one left to pick.
    others[slot] = random.pick(alike);
  }
  return others;
}

}  // namespace

Standing Standing::read(const Record& record) {
  Standing row{.id = record.id()};
  for (size_t slot = 0; slot < row.tanks.size(); ++slot) {
    row.tanks[slot] = record.integer("tank_id" + std::to_string(slot + 1));
  }
  // Columns are found by position, so sources must keep the order of the Step enum.
  for (size_t step = 0; step < Count; ++step) {
    row.steps[step] = record.integer(sources[step].column);
  }
  return row;
}

// Relies on the rows being sorted with the highest level last.
int highestLevel(const Tables& tables) {
  return tables.of<LevelRow>().rows().back().id;
}

// Needs at least one row, sorted by id. Levels before the first row get that row, and levels from
// the last row on get the last. In between, the tanks are those of the lower row and the steps are
// interpolated: for rows 10 and 20 with 4 and 8 steps, level 13 gives 5.2, rounded to 5.
Standing standingAt(const std::vector<Standing>& rows, int level) {
  const auto next = std::ranges::upper_bound(rows, level, {}, &Standing::id);
  if (next == rows.begin() || next == rows.end()) return next == rows.end() ? rows.back() : *next;
  Standing between = *std::prev(next);
  const double way = double(level - between.id) / (next->id - between.id);
  for (size_t step = 0; step < Standing::Count; ++step) {
    between.steps[step] =
        static_cast<int>(std::lround(std::lerp(between.steps[step], next->steps[step], way)));
  }
  return between;
}

void becomeModel(const Tables& tables, Player& player, int level, const Standing& standing) {
  // Only the level is capped. The standing may come from a row beyond the highest level and still
  // bring more steps.
  level = std::min(level, highestLevel(tables));
  const auto after = [&](Standing::Step step) { return standing.steps[step]; };
  player.edit<Commander>().level = level;
  Garage& garage = player.edit<Garage>() = {};
  Armoury& armoury = player.edit<Armoury>() = {};
  Barracks& barracks = player.edit<Barracks>() = {};
  WarSouls& souls = player.edit<WarSouls>() = {};
  const int bestAlloy = tables.of<AlloyLevel>().rows().back().id;
  for (int slot = 0; slot < tanksFielded; ++slot) {
    const TankId tank{standing.tanks[static_cast<size_t>(slot)]};
    garage.formation[static_cast<size_t>(slot)] = tank;
    if (tank == TankId{}) continue;
    // Shares are dealt over all slots, also empty ones, whose share is lost rather than passed on
    // to the other tanks.
    const auto own = [&](Standing::Step step) { return partOf(after(step), slot, tanksFielded); };
    garage.tanks[tank] = {.level = std::clamp(after(Standing::TankLevel), 1, tankLevelCap(level)),
                          .advance = advanceAfter(tables, tank, own(Standing::Advance)),
                          .reforms = own(Standing::Reform)};
    equip(armoury, tank, own(Standing::EquipKind),
          std::min(after(Standing::EquipLevel), equipLevelCap(level)),
          std::min(own(Standing::Alloy), bestAlloy));
    seatCrew(tables, barracks, tank, own(Standing::Crew));
    souls.mounted[tank] = soulsAfter(tables, level, own(Standing::Soul));
  }
  for (const Technology& technology : tables.of<Technology>()) {
    if (level < technology.openLevel) continue;
    player.edit<Laboratory>().technologies[technology.id].level =
        std::clamp(after(Standing::TechnologyLevel), 1, technologyLevelCap(level));
  }
  player.edit<Career>() = careerAfter(tables, level, after(Standing::Study));
  auto& skills = player.edit<Membership>().skills = {};
  int place = 0;
  for (const LegionSkill& skill : tables.of<LegionSkill>()) {
    skills[skill.id] = partOf(after(Standing::LegionSkill), place++, int{LegionSkillLevel::skills});
  }
  // Has to be emptied before the two calls below, which only add to it. raiseSets goes first
  // because meet fills up to a total.
  player.edit<Collection>().tanks = {};
  raiseSets(tables, player, after(Standing::SetStar));
  meet(tables, player, after(Standing::KnownTank), after(Standing::KnownCrew));
}

void becomeModel(const Tables& tables, Player& player, int level, Care care) {
  becomeModel(tables, player, level, standingOf(tables, level, care));
}

void becomeModel(const Tables& tables, Player& player, int level, Care care, Random& random) {
  Standing standing = standingOf(tables, level, care);
  standing.tanks = otherTanks(tables, standing.tanks, random);
  for (int& steps : standing.steps) {
    // Each count gets its own draw, and fractions are cut off: 40 steps at 96 percent become 38.
    steps = static_cast<int>(steps * random.between(95, 105) / 100);
  }
  becomeModel(tables, player, level, standing);
}

Formation modelFormation(const Tables& tables, int level, Care care) {
  return modelFormation(tables, level, care, standingOf(tables, level, care).tanks);
}

Formation modelFormation(const Tables& tables, int level, Care care, const TankLine& tanks) {
  Player player;
  // The steps stay those of the level and care; only the tanks that receive them change.
  Standing standing = standingOf(tables, level, care);
  standing.tanks = tanks;
  becomeModel(tables, player, level, standing);
  return formationOf(tables, player);
}

// taste is taken by value, so the draws are made on a copy of the caller's generator.
Formation modelFormation(const Tables& tables, int level, Care care, Random taste) {
  return modelFormation(tables, level, care,
                        otherTanks(tables, standingOf(tables, level, care).tanks, taste));
}
