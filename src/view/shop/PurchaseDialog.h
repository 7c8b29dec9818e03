#pragma once

#include "rules/AwardEntry.h"
#include "view/common/QuantityDialog.h"

// Asks how many of some goods to buy. No more can be chosen than limits and purse allow; whoever
// can't pay for one is led to what helps.
class PurchaseDialog : public QuantityDialog {
 public:
  struct Goods {
    AwardEntry award;  // what one purchase brings
    AwardEntry price;  // of one
    int64_t most = 99;
  };
  // `buy` is called with the quantity, unless the screen that asks is gone.
  PurchaseDialog(const Goods& goods, std::function<void(int64_t count)> buy);

 private:
  void showQuantity() override;

  const AwardEntry price_;
};
