#pragma once

#include <vector>

#include "service/Requests.h"
#include "view/template/FieldView.h"

// Five dice on the table of the mess. The best throw of a day counts.
class DiceView : public FieldView {
 public:
  DiceView();

 private:
  void show();
  void roll(std::vector<int> dice);

  BaseItem& dice_;
  PendingReply request_;
  Subscription changed_, rolling_;
};
