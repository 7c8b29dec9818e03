#pragma once

#include <vector>

#include "rules/contest/Arena.h"
#include "service/Requests.h"
#include "view/BaseView.h"
#include "widget/ListView.h"

// The arena: the player's place, and opponents to win a better one from.
class ArenaView : public BaseView {
 public:
  ArenaView();
  void fit() override;

 private:
  void show();
  void load();
  void showOpponents(const Reply& reply);
  int bestMatch() const;
  void challenge(const ArenaOpponent& opponent);
  void fight(const ArenaOpponent& opponent);

  std::vector<ArenaOpponent> opponents_;
  ListView list_;
  int64_t place_ = 0, power_ = 0;  // the player's, to which the opponents belong
  bool isFighting_ = false;
  bool mayFight_ = true;  // today, or once more are bought
  PendingReply request_, loading_;
  Subscription changed_;
};

void openPrestigeShop();
