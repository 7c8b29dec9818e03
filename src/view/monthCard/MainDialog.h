#pragma once

#include "service/RechargeService.h"
#include "view/BaseView.h"
#include "view/recharge/ShowDialog.h"

// The two month cards: sells them, and gives out their supplies on each day that they run.
class MonthCardDialog : public BaseDialog {
 public:
  MonthCardDialog();

 private:
  void describe(int card);
  void showCard(int card);
  void press(int card);

  RechargeService service_{askTestStore};
  PendingReply request_;
  Subscription changed_;
};
