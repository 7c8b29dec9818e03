#pragma once

#include "rules/Ranking.h"
#include "service/Requests.h"
#include "view/template/HubView.h"

// The military olympics: duels, their ranking, and the shop for what they bring.
class OlympicsView : public HubView {
 public:
  OlympicsView();
  void resumed() override { load(); }

 private:
  void load();
  void show();

  std::optional<RankRow> own_;
  PendingReply ranking_;
  Subscription changed_;
};
