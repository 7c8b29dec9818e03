#pragma once

#include "service/Requests.h"
#include "view/template/FieldView.h"

// The treasury: everybody's gifts of the day fill it, and its chests open for all who gave.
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
