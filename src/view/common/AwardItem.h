#pragma once

#include "engine/Widget.h"
#include "rules/AwardEntry.h"

// The icon of one award: the object in the frame of its quality, with the count and, if wanted, the
// name below. Its middle is its origin. A tap tells what it is.
class AwardItem : public Widget {
 public:
  explicit AwardItem(const AwardEntry& award, bool named = false);

  // An icon that is drawn at this scale keeps a count that can be read.
  void keepCountLarge(float scale);

  static constexpr float height = 113, nameHeight = 34;
};
