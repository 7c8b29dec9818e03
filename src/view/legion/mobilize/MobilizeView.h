#pragma once

#include <vector>

#include "rules/legion/LegionClub.h"
#include "service/Requests.h"
#include "view/template/RoadView.h"

// The calls that run, and after them those that the player may make today.
class MobilizeView : public RoadView {
 public:
  MobilizeView();
  void showChosen() override;

 private:
  struct Call {
    const Mobilisation* row;
    const RunningMobilisation* running;  // null: it can be called for
  };
  void askForOffers();  // once a day
  void show();
  RoadCard::Content contentOf(const Call& call) const;

  std::vector<Call> calls_;
  int64_t day_ = 0;  // of the offers
  PendingReply request_;
  Subscription changed_;
};
