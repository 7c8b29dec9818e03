#pragma once

#include "engine/ScrollView.h"
#include "rules/Offer.h"
#include "service/Requests.h"
#include "view/BaseView.h"

class PropShopCell;

// Goods in a strip, and what is to be known of the selected one.
class PropShopView : public BaseView {
 public:
  // Begins with the goods that bring this, if it sells any.
  explicit PropShopView(AwardType wanted = {});

 private:
  void select(size_t goods);
  void showPurse();
  void showSelected();
  void turn(int cells);
  void buy();

  std::vector<Offer> offers_;
  std::vector<PropShopCell*> cells_;
  size_t selected_ = 0;
  ScrollView& strip_;
  Text& limit_;
  PendingReply request_;
  Subscription scrolled_;
  Subscription changed_;
};
