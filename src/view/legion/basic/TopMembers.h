#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "rules/legion/LegionClub.h"
#include "view/template/Parts.h"

// The first eight of a legion's list, and the player's own line however far below.
struct TopMembers {
  TopMembers(const std::vector<LegionScore>& byPlace,
             const std::function<std::string(int64_t)>& scoreText, std::string_view whenNone);

  std::vector<Fact> lines;
  int ownPlace = 0;  // 0: none yet
};
