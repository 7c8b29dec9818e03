#pragma once

#include <functional>
#include <string>
#include <vector>

#include "rules/Offer.h"
#include "service/Requests.h"
#include "view/BaseView.h"
#include "widget/ListView.h"
#include "widget/TabButtonGroup.h"

// One offer of a shop, with its price on the button.
class OfferCell : public BaseItem {
 public:
  OfferCell(const Shop& shop, const Offer& offer, std::function<void()> buy);
  static constexpr ListView::Cell cell{{230, 242}, {3, 3}};
};

// A shop, shown by its name alone:
//
//   openView<OfferDialog>(OfferDialog::Look{.shop = "arena_shop",
//                                           .title = "Resources/arena/shop_title.png"});
class OfferDialog : public BaseDialog {
 public:
  struct Look {
    std::string shop;                    // its name
    std::string title;                   // a picture
    std::string hint = {};               // "每日0点补货"
    std::vector<std::string> tabs = {};  // one for each group of offers, from 0
    std::string action = {};             // the caption of a button beside the hint
    std::function<void()> act = {};
  };
  explicit OfferDialog(Look look);

 private:
  void show();
  void showPurses();
  void buy(const Offer& offer);

  Look look_;
  const Shop& shop_;
  std::vector<Offer> offers_;  // of the selected tab
  std::vector<Node*> purses_;  // beside the first
  PendingReply request_;
  TabButtonGroup tabs_{[this](int) { show(); }};
  ListView list_{find<ScrollView>("list"), OfferCell::cell, [this](int row) {
                   const Offer& offer = offers_[size_t(row)];
                   return std::make_unique<OfferCell>(shop_, offer, [this, offer] { buy(offer); });
                 }};
  Subscription changed_;
};
