#pragma once

#include "rules/talk/Profile.h"
#include "view/BaseItem.h"
#include "widget/ListView.h"

// The tank sets that the player has activated.
class ExamineAchievement : public BaseItem {
 public:
  explicit ExamineAchievement(const Profile& profile);

 private:
  std::vector<Profile::Achievement> sets_;
  ListView list_;
};
