#pragma once

#include <vector>

#include "service/Requests.h"
#include "view/BaseView.h"
#include "view/pot/PotPoint.h"

// A meal in the field kitchen, and then one of five pots.
class PotView : public BaseView {
 public:
  PotView();
  void fit() override;

 private:
  void show();
  void eat();
  void open(size_t pot);

  std::vector<PotPoint> pots_;
  Panel* board_;
  Text* notice_;
  bool isOver_ = false;  // the next tap closes the screen
  PendingReply request_;
  Subscription following_;
};
