#pragma once

#include <deque>

#include "engine/Button.h"
#include "service/Requests.h"
#include "view/BaseView.h"
#include "view/supply/SupplyAwardCell.h"
#include "widget/Repeater.h"

// Headquarters sends experience and silver, as often as the day's supplies last.
class SupplyDialog : public BaseDialog {
 public:
  SupplyDialog();

 private:
  void show();
  void showPriceOverButton(int64_t price);
  void showGains();
  void take();

  std::deque<SupplyGain> gains_;  // the latest first
  Text& left_;
  Text& next_;
  Node& price_{find("supplyBtn").make<Node>("price")};
  PendingReply request_;
  Repeater taking_{find<Button>("supplyBtn"), [this] { take(); }};
  Subscription changed_;
};
