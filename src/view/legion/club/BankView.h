#pragma once

#include "service/Requests.h"
#include "view/template/FieldView.h"

// The treasury: gifts of all members fill it each day, and its chests open for those who gave.
class BankView : public FieldView {
 public:
  BankView();

 private:
  void show();
  void give(int gift);
  void open(int chest);

  BaseItem& chests_;
  PendingReply request_;
  Subscription changed_;
};
