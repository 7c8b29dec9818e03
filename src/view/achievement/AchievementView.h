#pragma once

#include "view/BaseItem.h"
#include "widget/ListView.h"

class Trial;
struct TankSet;

// The set whose next star strengthens the formation most, or null if none can rise.
const TankSet* setToRaise();
// Raises it in a copy of the player's state.
void raiseSet(Trial& trial, const TankSet& set);

// The page with all sets of tanks, one in sight at a time.
class AchievementView : public BaseItem {
 public:
  AchievementView();

 private:
  ListView list_;
  Subscription changed_;
};
