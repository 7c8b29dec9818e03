#pragma once

#include <functional>
#include <string>
#include <vector>

#include "rules/Ladder.h"

// A row of `vip`. The level follows from all the diamonds ever recharged.
struct VipLevel {
  static constexpr const char* table = "vip";

  int id = 0;
  int64_t recharged = 0;  // diamonds needed for the level
  int moreAttempts = 0;   // further ones for sale each day, in per cent of a mode's free ones
  std::vector<std::string> privileges;  // descriptions for the player
  AwardList award;                      // claimed once

  // There is nothing to claim at level 0.
  bool isFor(const Player&) const { return id > 0; }

  static VipLevel read(const Record& record);
};

// The daily award of a VIP level. A player who rises may claim the new level's on the same day too.
struct VipDaily {
  static constexpr const char* table = "vip";

  int id = 0;
  AwardList award;  // silver, diamonds and expedition coins

  bool isFor(const Player& player) const;

  static VipDaily read(const Record& record);
};

// Both are claimed by the level.
extern const Ladder<VipLevel> vipGifts;
extern const Ladder<VipDaily> vipDaily;

const VipLevel& vipLevelFor(const Tables& tables, int64_t recharged);
const VipLevel* nextVipLevel(const Tables& tables, int level);
// The next one that brings more of something, as not every level does; null if none.
const VipLevel* nextVipWithMore(const Tables& tables, int level,
                                const std::function<int(int level)>& amount);

// How many attempts a commander of this VIP level can buy a day for a mode with so many free ones.
int attemptsForSale(const Tables& tables, int vip, int free);
