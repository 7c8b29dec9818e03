#pragma once

#include "rules/event/Assembly.h"
#include "service/Requests.h"
#include "view/operatingActivities/EventParts.h"
#include "view/template/RoadView.h"

// The troops' road of twenty steps.
class AssemblyDialog : public RoadView {
 public:
  AssemblyDialog();

 private:
  RoadCard::Content contentOf(int card) const;
  void showChosen() override;
  void step();

  PendingReply request_;
  Subscription following_;
};
