#pragma once

#include "service/Requests.h"
#include "view/template/RoadView.h"

// The gold bunker: its chests, ten floors apart, and how far down the run has come.
class GoldBunkerView : public RoadView {
 public:
  GoldBunkerView();
  void resumed() override;

 private:
  RoadCard::Content contentOf(int card) const;
  void showChosen() override;
  void show();
  void goOnForDiamonds();
  void enter();
  void fight();

  int next_ = 1;         // the floor that is fought next
  bool begins_ = false;  // a run, once the player has seen what lay on the way
  PendingReply request_;
  Subscription changed_;
};
