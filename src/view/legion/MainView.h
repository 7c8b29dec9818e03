#pragma once

#include "rules/legion/LegionClub.h"
#include "service/Requests.h"
#include "view/template/HubView.h"

namespace legion {

// The legion's camp: who we are, and the ways to all that members do together.
class MainView : public HubView {
 public:
  MainView();
  void resumed() override;

 private:
  void show();
  void showLegion(const LegionState& state);
  std::vector<HubCard::Content> partsOf(const LegionState& state) const;

  PendingReply request_;
  Subscription changed_, userChanged_;
};

}  // namespace legion

// The camp or, for whoever is in no legion, those that can be joined.
void openLegion();
