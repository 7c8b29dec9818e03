#pragma once

#include <functional>
#include <optional>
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
  struct Shape {
    const char* layout;
    ListView::Cell cell;
  };
  static const Shape cell, card, pack, poster;
  // Packs take a row each, and a tank or two are shown large.
  static const Shape& shapeFor(const std::vector<Offer>& offers);

  OfferCell(const Shop& shop, const Offer& offer, const Shape& shape, std::function<void()> buy);

 private:
  void breakName();
};

// A shop, shown by its name alone:
//
//   openView<OfferDialog>(OfferDialog::Look{.shop = "arena_shop",
//                                           .title = "Resources/arena/shop_title.png"});
class OfferDialog : public BaseDialog {
 public:
  struct Look {
    std::string shop;                    // name of the shop
    std::string title;                   // path of a picture
    std::string hint = {};               // "每日0点补货"
    std::vector<std::string> tabs = {};  // one for each group of offers, from 0
    std::string action = {};             // the caption of a button beside the hint
    std::function<void()> act = {};
    bool toasts = false;  // what was bought is told in a line, not in the award dialog
  };
  explicit OfferDialog(Look look);

 private:
  void show();
  void showPurses();
  void buy(const Offer& offer);

  Look look_;
  const Shop& shop_;
  std::vector<Offer> offers_;  // offers on the selected tab
  std::vector<Node*> purses_;  // currencies after the first
  PendingReply request_;
  TabButtonGroup tabs_{[this](int) {
    if (list_) list_->clear();
    show();
  }};
  const OfferCell::Shape* shape_ = nullptr;
  std::optional<ListView> list_;
  Subscription following_;
};
