#pragma once

#include <filesystem>
#include <map>
#include <utility>
#include <vector>

#include "tools/campaign/Scenes.h"

// The fighting strength of the units of a stage.
struct Strength {
  int stage = 0;
  double level = 0;  // above that of the stage
  double attack = 0, defence = 0, hitPoints = 0;
  double penetration = 0, resistance = 0;
  double morale = 0, quality = 0;
  double lead = 1;  // of a final stage over its scene
};

// What kinds of units stand in a stage.
struct Unit {
  int tankClass = 0;
  int quality = 0;
  int tank = 0;  // whose picture is shown
  int talent = 0;
  int commonSkill = 0, compatSkill = 0;
};

class Enemies {
 public:
  explicit Enemies(const std::filesystem::path& folder);

  Strength strengthAt(int stage, bool isFinal) const;
  Unit unitAt(const SceneSource& scene, int position, int slot) const;

 private:
  struct Troops {
    std::string classes;
    std::vector<int> tanks;
    std::vector<int> talents;  // of the front and the back line
    std::vector<int> skills;
  };

  std::vector<Strength> curve_;
  std::map<int, Troops> troops_;                    // by the scene from which they appear
  std::map<std::pair<int, int>, Unit> exceptions_;  // by stage and slot
};
