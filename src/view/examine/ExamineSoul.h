#pragma once

#include "rules/talk/Profile.h"
#include "view/BaseItem.h"

// The war souls of the strongest tank.
class ExamineSoul : public BaseItem {
 public:
  explicit ExamineSoul(const Profile& profile);
};
