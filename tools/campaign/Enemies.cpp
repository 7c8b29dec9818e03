#include "tools/campaign/Enemies.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "tools/campaign/Source.h"

namespace {

constexpr int kSlotsInLine = 3;
constexpr int kHighestQuality = 6;

}  // namespace

Enemies::Enemies(const std::filesystem::path& folder) {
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
                      .lead = line.real(9)});
  }
  for (const Line& line : readColumns(folder / "troops.txt")) {
    troops_[line.number(0)] = {.classes = line.word(1),
                               .tanks = line.numbers(2),
                               .talents = line.numbers(3, ':'),
                               .skills = line.numbers(4)};
  }
  for (const Line& line : readColumns(folder / "units.txt")) {
    const auto skills = line.numbers(6);
    exceptions_[{line.number(0), line.number(1)}] = {.tankClass = line.number(2),
                                                     .quality = line.number(3),
                                                     .tank = line.number(4),
                                                     .talent = line.number(5),
                                                     .commonSkill = skills.at(0),
                                                     .compatSkill = skills.at(1)};
  }
}

Strength Enemies::strengthAt(int stage, bool isFinal) const {
  const auto after = std::find_if(curve_.begin() + 1, curve_.end() - 1,
                                  [&](const Strength& point) { return point.stage >= stage; });
  const Strength& a = *std::prev(after);
  const Strength& b = *after;
  const double way = double(stage - a.stage) / (b.stage - a.stage);
  const double lead = isFinal ? std::lerp(a.lead, b.lead, way) : 1;
  const auto byFactor = [&](double Strength::*value) {
    return std::round(a.*value * std::pow(b.*value / a.*value, way) * lead);
  };
  const auto byAmount = [&](double Strength::*value) {
    return std::round(std::lerp(a.*value, b.*value, way));
  };
  return {.stage = stage,
          .level = byAmount(&Strength::level),
          .attack = byFactor(&Strength::attack),
          .defence = byFactor(&Strength::defence),
          .hitPoints = byFactor(&Strength::hitPoints),
          .penetration = byAmount(&Strength::penetration),
          .resistance = byAmount(&Strength::resistance),
          .morale = std::floor(std::lerp(a.morale, b.morale, way)),
          .quality = std::floor(std::lerp(a.quality, b.quality, way)),
          .lead = lead};
}

Unit Enemies::unitAt(const SceneSource& scene, int position, int slot) const {
  const int stage = scene.firstStage() + position - 1;
  if (const auto exception = exceptions_.find({stage, slot}); exception != exceptions_.end()) {
    return exception->second;
  }
  const Troops& troops = std::prev(troops_.upper_bound(scene.id))->second;
  const auto pick = [&](const std::vector<int>& from, int turn) {
    return from[(stage * 5 + slot * 7 + turn) % from.size()];
  };
  const bool isFinal = position == scene.stages();
  const int quality = strengthAt(stage, isFinal).quality + (slot == 6) + isFinal;
  return {.tankClass = troops.classes[slot - 1] - '0',
          .quality = std::min(quality, kHighestQuality),
          .tank = pick(troops.tanks, 0),
          .talent = troops.talents[slot > kSlotsInLine],
          .commonSkill = pick(troops.skills, 0),
          .compatSkill = pick(troops.skills, 1 + stage % (troops.skills.size() - 1))};
}
