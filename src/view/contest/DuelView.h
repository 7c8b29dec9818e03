#pragma once

#include "rules/Attempts.h"
#include "rules/contest/Duel.h"
#include "service/Requests.h"
#include "view/template/RoadView.h"

// The drawn opponents of a contest, fought one after the other.
class DuelView : public RoadView {
 public:
  struct Look {
    std::string title, background;   // paths of pictures
    std::string open, compete, buy;  // names of requests
    std::vector<DuelOpponent> (*offered)();
    Attempts (*attempts)();
    AttemptTerms terms;
    std::string reward;  // award for a win, besides its points
  };
  explicit DuelView(const Look& look);
  void showChosen() override;
  void resumed() override { load(); }  // the player's own formation may have changed

 private:
  void load();
  void show();
  void compete();

  const Look look_;
  std::vector<DuelOpponent> offered_;
  PendingReply loading_, request_;
  Subscription changed_;
};
