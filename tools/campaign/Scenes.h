#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "rules/AwardEntry.h"

// A value for each position of a scene, given where it changes.
using Steps = std::map<int, int>;

struct SceneSource {
  int id = 0;
  int chapter = 0;
  std::string name;
  AwardList award;
  Steps levels;
  Steps exp;
  int silver = 0;
  int finalExp = 0;
  int finalSilver = 0;
  std::string backgrounds;
  std::string enemy;

  int stages() const;
  int firstStage() const;  // its checkpoint id
  int backgroundAt(int position) const;
};

// How one stage departs from the rules of its scene.
struct Exception {
  std::optional<int> firstExp;
  std::optional<int> firstSilver;
  std::string emptySlots;
  std::optional<std::pair<int, int>> drop;  // a piece of equipment, its chance in thousandths
};

using StagePlace = std::pair<int, int>;  // scene, position

std::vector<SceneSource> readScenes(const std::filesystem::path& file);
std::map<StagePlace, Exception> readExceptions(const std::filesystem::path& file);
int valueAt(const Steps& steps, int position);
