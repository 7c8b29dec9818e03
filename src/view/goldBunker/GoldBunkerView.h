#pragma once

#include "service/Requests.h"
#include "view/template/RoadView.h"

// The gold bunker: its chests, ten floors apart, and how far down the run has come.
class GoldBunkerView : public RoadView {
 public:
  GoldBunkerView();

 private:
  void showChosen() override;
  void show();
  void go();
  void enter();
  void fight();

  PendingReply request_;
  Subscription changed_;
};
