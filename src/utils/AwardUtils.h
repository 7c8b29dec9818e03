#pragma once

#include <cstdint>
#include <string>

#include "rules/AwardEntry.h"

// What a screen shows of an award, price or gift.
struct AwardLook {
  std::string name;
  int64_t count;
  std::string picture;
  std::string frame;  // the picture of its quality, which lies behind it
};
AwardLook lookOf(const AwardEntry& award);

// The picture of something that is only counted.
std::string coinPicture(AwardType resource);
