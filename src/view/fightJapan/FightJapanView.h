#pragma once

#include "rules/modes/Expedition.h"
#include "service/Requests.h"
#include "view/BaseView.h"

// The road of the expedition.
class FightJapanView : public BaseView {
 public:
  FightJapanView();
  void fit() override;
  void setTop(bool top) override;

 private:
  void setOut();
  void askToStartAgain();
  void show();
  void addMarker(int stop, const RoadStop& what);
  void tapChest(int stop, const ExpeditionChest& chest);
  void goOn();
  void showFog();
  void letOfficerSpeak();

  Vec2 placeOf(int stop);

  int shownStop_ = -1;  // last stop that the map was scrolled to
  bool spoken_ = false;
  PendingReply request_;
  Subscription changed_;
};
