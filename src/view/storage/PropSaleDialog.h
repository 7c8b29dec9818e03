#pragma once

#include "rules/Items.h"
#include "service/Requests.h"
#include "view/common/QuantityDialog.h"

// How many of an item to sell for silver.
class PropSaleDialog : public QuantityDialog {
 public:
  explicit PropSaleDialog(const ItemModel& item);

 private:
  void showQuantity() override;

  const ItemModel& item_;
  PendingReply request_;
};
