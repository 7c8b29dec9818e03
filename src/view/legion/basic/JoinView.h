#pragma once

#include <vector>

#include "engine/TextField.h"
#include "rules/legion/Legion.h"
#include "service/Requests.h"
#include "view/template/RoadView.h"

// The standards of the legions that can be joined, side by side.
class JoinView : public RoadView {
 public:
  JoinView();
  void showChosen() override;
  void resumed() override;

 private:
  void load();
  void loadMore();
  Requests::Done shown(size_t from);  // takes the answer
  void take(size_t from, const std::vector<LegionCard>& part, bool more);
  void join();

  std::vector<LegionCard> legions_;
  bool hasMore_ = false;
  std::vector<LegionId> applications_;  // as shown
  PendingReply loading_, loadingMore_, request_;
  Subscription changed_, loadingOthers_, goingOn_;
};

// A name and an emblem for a new one.
class FoundDialog : public BaseDialog {
 public:
  FoundDialog();

 private:
  void choose(int emblem);
  void found();

  int emblem_ = 1;
  TextField& name_;
  PendingReply request_;
};
