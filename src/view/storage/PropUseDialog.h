#pragma once

#include "rules/Items.h"
#include "service/Requests.h"
#include "view/common/QuantityDialog.h"

// How many of an item to use at once. Of some the player then chooses what they give.
class PropUseDialog : public QuantityDialog {
 public:
  explicit PropUseDialog(const ItemModel& item);

 private:
  void showQuantity() override;
  void use(int choice);

  const ItemModel& item_;
  Node* content_ = nullptr;
  PendingReply request_;
};
