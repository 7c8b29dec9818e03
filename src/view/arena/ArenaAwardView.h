#pragma once

#include <vector>

#include "service/Requests.h"
#include "view/BaseView.h"

// Five cards, face down, of which five wins let the player turn one over.
class ArenaAwardView : public BaseView {
 public:
  ArenaAwardView();

 private:
  void pick(size_t card);
  void turnOver(size_t card, const AwardEntry& award, bool own);

  std::vector<Node*> cards_;
  PendingReply request_;
  bool drawn_ = false;
  Subscription closing_;
};
