#pragma once

#include "rules/Profile.h"
#include "view/BaseItem.h"

// The eight best war souls.
class ExamineSoul : public BaseItem {
 public:
  explicit ExamineSoul(const Profile& profile);
};
