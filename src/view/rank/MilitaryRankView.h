#pragma once

#include "service/Requests.h"
#include "view/template/FigureView.h"

// The commander's military rank: studies, promotions and the daily pay.
class MilitaryRankView : public FigureView {
 public:
  MilitaryRankView();

 private:
  void showRank();
  void study();
  void promote();

  PendingReply request_;
  Subscription changed_;
};
