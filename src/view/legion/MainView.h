#pragma once

#include "rules/legion/LegionClub.h"
#include "service/Requests.h"
#include "view/template/HubView.h"

namespace legion {

// The legion's camp: its profile, and the ways to everything that members do together.
class MainView : public HubView {
 public:
  MainView();
  void resumed() override;

 private:
  void leave();
  void show();
  void showLegion(const LegionState& state);
  std::vector<HubCard::Content> partsOf(const LegionState& state) const;

  PendingReply request_;
  Subscription changed_, userChanged_, uncovered_;
  bool hasLeft_ = false;
};

}  // namespace legion

// Opens the camp or, for players without a legion, the list of those that can be joined.
void openLegion();
void openLegionRules();
