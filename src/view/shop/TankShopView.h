#pragma once

#include "rules/Offer.h"
#include "service/Requests.h"
#include "view/BaseView.h"

// Tanks for refined iron, three to a page.
class TankShopView : public BaseView {
 public:
  TankShopView();

 private:
  void showAll();
  void turnTo(int first);
  void jump();
  void askToBuy(const Offer& offer);

  std::vector<Offer> offers_;
  Node& page_;
  int first_ = 0;
  PendingReply request_;
  Subscription changed_;
};
