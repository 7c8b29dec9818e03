#pragma once

#include "view/BaseView.h"
#include "widget/ListView.h"

// One card for each mode that is fought, beside the campaign. A mode appears here as soon as it has
// an Entrance.
class BattleRoomView : public BaseView {
 public:
  BattleRoomView();
  void fit() override;
  void resumed() override;
  void setTop(bool top) override;

  // Scrolls to the mode's card; null if there is none. The key is its feature's.
  Node* cardOf(const std::string& key);

 private:
  void showWaiting();

  bool wasHidden_ = false;  // since it was last the topmost screen

  ListView list_;
};
