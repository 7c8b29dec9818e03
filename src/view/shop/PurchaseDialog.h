#pragma once

#include "rules/AwardEntry.h"
#include "view/common/QuantityDialog.h"

// Asks how many of some goods to buy, within limits and purse. Players who can't afford a single
// one are shown how to get more.
class PurchaseDialog : public QuantityDialog {
 public:
  struct Goods {
    AwardEntry award;  // brought by one purchase
    AwardEntry price;  // paid for one purchase
    int64_t most = 99;
  };
  // `buy` is called with the quantity, unless the screen that asks is gone.
  PurchaseDialog(const Goods& goods, std::function<void(int64_t count)> buy);

 private:
  void showQuantity() override;

  const AwardEntry price_;
};
