#pragma once

#include <vector>

#include "rules/Offer.h"
#include "service/Requests.h"
#include "view/BaseView.h"
#include "widget/ListView.h"

// The expedition's shop: goods for its coins, two to a column.
class ExchangeDialog : public BaseDialog {
 public:
  ExchangeDialog();

 private:
  void show();
  void page(int way);
  void askToBuy(const Offer& offer);

  std::vector<Offer> offers_;
  ListView list_;
  PendingReply request_;
  Subscription changed_, scrolled_;
};
