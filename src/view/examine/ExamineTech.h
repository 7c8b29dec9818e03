#pragma once

#include "rules/talk/Profile.h"
#include "view/BaseItem.h"

// How far the four templates of technology have come.
class ExamineTech : public BaseItem {
 public:
  explicit ExamineTech(const Profile& profile);
};
