#pragma once

#include <vector>

#include "rules/Ids.h"
#include "view/BaseItem.h"
#include "widget/ListView.h"

// The catalogue of all tanks: which the player has had, and what all tanks gain from them.
class PictureView : public BaseItem {
 public:
  PictureView();

 private:
  void showTotals();

  std::vector<TankId> tanks_;  // sorted, the best first
  ListView list_;
  std::vector<Node*> totals_;
  Subscription changed_;
};

// What a tank is, with the way to its reviews.
void openCatalogueTip(TankId tank);
