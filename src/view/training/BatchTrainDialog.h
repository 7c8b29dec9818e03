#pragma once

#include "rules/Ids.h"
#include "service/Requests.h"
#include "view/BaseView.h"

// Feeds a tank experience cards, up to 500 at once.
class BatchTrainDialog : public BaseDialog {
 public:
  explicit BatchTrainDialog(TankId tank);

 private:
  void choose(int batch);
  int largest() const;
  void show();
  void train();

  TankId tank_;
  int batch_ = 0;
  Node& info_;
  PendingReply request_;
  Subscription changed_;
};
