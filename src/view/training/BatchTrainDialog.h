#pragma once

#include "engine/Button.h"
#include "engine/Text.h"
#include "rules/Ids.h"
#include "service/Requests.h"
#include "view/BaseView.h"
#include "widget/Repeater.h"

// Feeds a tank experience cards, up to 500 at once.
class BatchTrainDialog : public BaseDialog {
 public:
  explicit BatchTrainDialog(TankId tank);

 private:
  void choose(int batch);
  void chooseLargest();
  int largest() const;
  void show();
  void train();

  TankId tank_;
  int batch_ = 0;
  Node& info_;
  Text& refusal_;  // in place of what the cards would bring
  PendingReply request_;
  Repeater training_{find<Button>("confirmBtn"), [this] { train(); }};
  Subscription changed_;
};
