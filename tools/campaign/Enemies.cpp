/*
 * Works out which units stand in a stage and how strong they are. The constructor reads a curve of
 * strength by stage, the tanks in use from a given scene on, and exceptions for single slots.
 * Strength is interpolated between two points of the curve; a unit is picked from the troops by
 * rotation and then overridden by its exception, if there is one. The table of tanks is held by
 * reference and must outlive the object.
 */
#include "tools/campaign/Enemies.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "tools/campaign/Source.h"

namespace {

constexpr int kSlotsInLine = 3;
constexpr int kLeaderSlot = 6;  // whose unit is a grade better
constexpr int kHighestQuality = 6;
constexpr int kStagesToStronghold = 5;

}  // namespace

Enemies::Enemies(const std::filesystem::path& folder, const Table<TankModel>& tanks)
    : tanks_(tanks) {
  for (const Line& line : readColumns(folder / "strength.txt")) {
    curve_.push_back({.stage = line.number(0),
                      .level = line.real(1),
                      .attack = line.real(2),
                      .defence = line.real(3),
                      .hitPoints = line.real(4),
                      .penetration = line.real(5),
                      .resistance = line.real(6),
                      .morale = line.real(7),
                      .quality = line.real(8),
                      .lead = line.real(9),
                      .last = line.real(10)});
  }
  for (const Line& line : readColumns(folder / "troops.txt")) {
    troops_[line.number(0)] = {.front = line.numbers(1), .rear = line.numbers(2)};
  }
  for (const Line& line : readColumns(folder / "units.txt")) {
    exceptions_[{line.number(0), line.number(1)}] = line;
  }
}

Strength Enemies::strengthAt(const SceneSource& scene, int position) const {
  const int stage = scene.firstStage() + position - 1;
  // Leaves out both ends of the curve, so that there is a point on either side to read; this needs
  // at least two points, by ascending stage. Stages outside the curve continue the line of its
  // nearest two points.
  const auto after = std::find_if(curve_.begin() + 1, curve_.end() - 1,
                                  [&](const Strength& point) { return point.stage >= stage; });
  const Strength& a = *std::prev(after);
  const Strength& b = *after;
  const double way = double(stage - a.stage) / (b.stage - a.stage);
  // The last position takes precedence over the fifth: in a scene of 10, position 5 gets lead and
  // position 10 gets last.
  const double lead = position == scene.stages()            ? std::lerp(a.last, b.last, way)
                      : position % kStagesToStronghold == 0 ? std::lerp(a.lead, b.lead, way)
                                                            : 1;
  // Grows by an equal factor per stage: halfway from 100 to 400 is 100 * 4^0.5 = 200, before lead.
  // The start value can't be 0, as it divides.
  const auto byFactor = [&](double Strength::*value) {
    return std::round(a.*value * std::pow(b.*value / a.*value, way) * lead);
  };
  const auto byAmount = [&](double Strength::*value) {
    return std::round(std::lerp(a.*value, b.*value, way));
  };
  // Morale and quality are rounded down, so a step from 2 to 3 comes only at the later point.
  return {.stage = stage,
          .level = byAmount(&Strength::level),
          .attack = byFactor(&Strength::attack),
          .defence = byFactor(&Strength::defence),
          .hitPoints = byFactor(&Strength::hitPoints),
          .penetration = byAmount(&Strength::penetration),
          .resistance = byAmount(&Strength::resistance),
          .morale = std::floor(std::lerp(a.morale, b.morale, way)),
          .quality = std::floor(std::lerp(a.quality, b.quality, way))};
}

Unit Enemies::unitOf(TankId id, int quality) const {
  const TankModel& tank = tanks_.at(id);
  return {.type = tank.type,
          .quality = std::min(quality, kHighestQuality),
          .tank = tank.id,
          .talent = tank.talent,
          .commonSkill = tank.commonSkill,
          .compatSkill = tank.compatSkill};
}

Unit Enemies::unitAt(const SceneSource& scene, int position, int slot) const {
  const int stage = scene.firstStage() + position - 1;
  // The entry with the highest scene not above this one; with entries for 1 and 5, scene 4 uses
  // that of 1.
  const Troops& troops = std::prev(troops_.upper_bound(scene.id))->second;
  const auto& tanks = slot <= kSlotsInLine ? troops.front : troops.rear;
  const bool isFinal = position == scene.stages();
  const int quality = strengthAt(scene, position).quality + (slot == kLeaderSlot) + isFinal;
  // Slots step by 2 in odd stages and by 1 in even ones: stage 7, slot 2 and five tanks give (7 +
  // 4) % 5 = 1.
  Unit unit = unitOf(TankId{tanks[(stage + slot * (1 + stage % 2)) % tanks.size()]}, quality);

  const auto exception = exceptions_.find({stage, slot});
  if (exception == exceptions_.end()) return unit;
  const Line& line = exception->second;
  const auto given = [&](size_t column) { return line.word(column) != "-"; };
  // Comes before the other columns, because it builds the unit anew and would undo them.
  if (given(6)) unit = unitOf(TankId{line.number(6)}, unit.quality);
  if (given(2)) unit.name = line.word(2);
  if (given(3)) unit.strength = line.real(3);
  if (given(4)) unit.type = TankClass{line.number(4)};
  if (given(5)) unit.quality = line.number(5);
  if (given(7)) unit.talent = TalentId{line.number(7)};
  if (given(8)) {
    const auto skills = line.numbers(8);
    if (skills.size() != 2) line.fail("a unit has two skills");
    unit.commonSkill = SkillId{skills[0]};
    unit.compatSkill = SkillId{skills[1]};
  }
  return unit;
}
