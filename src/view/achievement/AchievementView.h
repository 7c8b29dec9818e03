#pragma once

#include "view/BaseItem.h"
#include "widget/ListView.h"

// The page with all sets of tanks, one in sight at a time.
class AchievementView : public BaseItem {
 public:
  AchievementView();

 private:
  ListView list_;
  Subscription changed_;
};
