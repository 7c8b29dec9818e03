#pragma once

#include "rules/Ranking.h"
#include "rules/contest/CrossServer.h"
#include "service/Requests.h"
#include "view/template/HubView.h"
#include "view/template/ListDialog.h"

// Cross-server play: duels for the places of the day, bets on others, packs, and their welfare.
class CrossServerView : public HubView {
 public:
  CrossServerView();
  void resumed() override { load(); }

 private:
  void load();
  void show();

  std::optional<RankRow> own_;
  PendingReply ranking_;
  Subscription changed_;
};

// Chooses the player to bet on today.
class CrossBetDialog : public ListDialog {
 public:
  CrossBetDialog();

 private:
  void load();
  std::unique_ptr<Node> makeRow(size_t row);
  void show();

  std::optional<std::vector<RankRow>> rows_;
  PendingReply request_, loading_;
  Subscription changed_;
};
