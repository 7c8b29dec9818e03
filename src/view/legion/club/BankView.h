#pragma once

#include "engine/Button.h"
#include "service/Requests.h"
#include "view/template/FieldView.h"
#include "widget/Repeater.h"

// The treasury: gifts of all members fill it each day, and its chests open for those who gave.
class BankView : public FieldView {
 public:
  BankView();

 private:
  void show();
  void give(int gift);
  void open(int chest);

  BaseItem& chests_;
  StandardButton& supplies_{choice(2, "军需认购", [this] { give(2); })};
  StandardButton& gold_{choice(1, "黄金储备", [this] { give(3); })};
  PendingReply request_;
  Repeater giving_{find<Button>("foot/redBtn"), [this] { give(1); }};
  Subscription changed_;
};
