#pragma once

#include "rules/Holdings.h"
#include "rules/garage/Advancement.h"
#include "service/Requests.h"
#include "view/BaseView.h"

class AdvanceInfoList;

// Advances a tank: what the next level asks, and what it changes.
class AdvanceView : public BaseView {
 public:
  explicit AdvanceView(TankId tank);

  void lookAt(TankId tank) override;

 private:
  void show();
  void showPrice(const OwnedTank& state, const AdvanceLevel& next);
  void advance();

  TankId tank_{};
  AdvanceInfoList* info_;
  PendingReply request_;
  Subscription changed_;
};

// Opens the screen, or tells the player why this tank can't advance.
void openAdvance(TankId tank);
