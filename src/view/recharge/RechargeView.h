#pragma once

#include "engine/ScrollView.h"
#include "service/RechargeService.h"
#include "view/BaseView.h"
#include "view/recharge/ShowDialog.h"

// Diamonds and month cards for real money, two cards to a column.
class RechargeView : public BaseView {
 public:
  RechargeView();

 private:
  void showAll();
  void turn(int columns);

  ScrollView& list_;
  RechargeService service_{askTestStore};
  Subscription scrolled_;
  Subscription changed_;
};
