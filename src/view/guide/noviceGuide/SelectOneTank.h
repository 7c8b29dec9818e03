#pragma once

#include "service/Requests.h"
#include "view/BaseView.h"

// Hands the first tanks to a new commander.
class SelectOneTank : public BaseView {
 public:
  SelectOneTank();
  void back() override {}
  void fit() override;

 private:
  void finishSteps();

  PendingReply finishing_;
};
