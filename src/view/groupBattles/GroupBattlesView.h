/*
 * Holds the view's subscription to the user's data and its pending join request, and maps card
 * numbers to dungeons.
 */
#pragma once

#include "rules/modes/GroupBattle.h"
#include "service/Requests.h"
#include "view/template/RoadView.h"

// The dungeons that teams fight.
class GroupBattlesView : public RoadView {
 public:
  GroupBattlesView();
  void showChosen() override;

 private:
  const GroupScene& scene(int card) const;
  void showState();
  void join();

  PendingReply request_;
  Subscription changed_;
};
