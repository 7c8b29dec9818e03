#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "rules/TankModel.h"
#include "tools/campaign/Scenes.h"
#include "tools/campaign/Source.h"

// The fighting strength of the units of a stage.
struct Strength {
  int stage = 0;
  double level = 0;  // above that of the stage
  double attack = 0, defence = 0, hitPoints = 0;
  double penetration = 0, resistance = 0;
  double morale = 0, quality = 0;
  // Of the strongholds, every fifth stage, and of a scene's last one.
  double lead = 1, last = 1;
};

// A unit, apart from the strength that it shares with its stage.
struct Unit {
  std::string name;  // if it has one of its own
  double strength = 1;
  TankClass type{};
  int quality = 0;
  TankId tank{};  // whose picture is shown
  TalentId talent{};
  SkillId commonSkill{}, compatSkill{};
};

class Enemies {
 public:
  Enemies(const std::filesystem::path& folder, const Table<TankModel>& tanks);

  Strength strengthAt(const SceneSource& scene, int position) const;
  Unit unitAt(const SceneSource& scene, int position, int slot) const;

 private:
  struct Troops {
    std::vector<int> front, rear;
  };
  using Place = std::pair<int, int>;  // stage and slot

  Unit unitOf(TankId tank, int quality) const;

  const Table<TankModel>& tanks_;
  std::vector<Strength> curve_;
  std::map<int, Troops> troops_;  // by the scene from which they appear
  std::map<Place, Line> exceptions_;
};
