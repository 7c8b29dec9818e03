#pragma once

#include "rules/event/DrawEvent.h"
#include "view/operatingActivities/EventParts.h"
#include "view/template/DrawView.h"

// Any event of draws: its pools, its awards for many draws, and the way to its ranking.
class EventDrawView : public DrawView {
 public:
  struct Look {
    const DrawEvent& event;
    const char* verb;           // "寻宝"
    const char* rule;           // the rule in a sentence
    const char* ladder = "";    // none: the pool's rarest prizes stand there
    const char* unit = "%d次";  // condition of the ladder's rows
    const char* ranking = "";   // the table of its awards
  };
  explicit EventDrawView(const Look& look);

 private:
  void showPool(int pool);
  void show();
  void drawPrizes(int count);

  Look look_;
  int pool_ = 0;
  std::vector<const DrawPrize*> prizes_;
  PendingReply request_;
  Subscription following_;
};
