#pragma once

#include <filesystem>
#include <map>
#include <string>

#include "tools/campaign/Scenes.h"

struct Letter {
  std::string title;
  int picture = 0;
  std::string enemy;  // the name of the troops that are met, if they have one of their own
  std::string story;
  std::string signature;
  std::string place;  // file and line, to name where a fault lies
};

using Letters = std::map<StagePlace, Letter>;

// The letters of all chapters; throws where one is missing, doesn't fit or repeats another.
Letters readLetters(const std::filesystem::path& folder, const std::vector<SceneSource>& scenes);
