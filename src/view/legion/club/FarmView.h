#pragma once

#include "service/Requests.h"
#include "view/template/RoadView.h"

// The farm: three ways to bring in the day's harvest.
class FarmView : public RoadView {
 public:
  FarmView();
  void showChosen() override;

 private:
  PendingReply request_;
  Subscription changed_;
};
