#pragma once

#include "rules/Profile.h"
#include "view/BaseItem.h"

// The war souls of the strongest tank.
class ExamineSoul : public BaseItem {
 public:
  explicit ExamineSoul(const Profile& profile);
};
