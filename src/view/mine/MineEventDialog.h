#pragma once

#include "rules/AwardEntry.h"
#include "view/BaseView.h"

// What befell the player with a full rare mine.
class MineEventDialog : public BaseDialog {
 public:
  MineEventDialog(int event, const AwardList& gain, bool asHolder);
};
