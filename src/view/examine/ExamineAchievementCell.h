#pragma once

#include "rules/talk/Profile.h"
#include "view/BaseItem.h"

// A set of tanks and what it gives.
class ExamineAchievementCell : public BaseItem {
 public:
  explicit ExamineAchievementCell(const Profile::Achievement& set);
};
