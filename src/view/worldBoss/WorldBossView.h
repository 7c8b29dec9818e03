#pragma once

#include <vector>

#include "rules/Ranking.h"
#include "service/Requests.h"
#include "view/template/FieldView.h"

// The world boss: while it is awake everybody does it as much damage as they can.
class WorldBossView : public FieldView {
 public:
  WorldBossView();
  void resumed() override { load(); }

 private:
  void load();
  void show();
  void showTime();
  void fight();
  void offerToShare(const Reply& fight);

  std::vector<RankRow> best_;
  std::optional<RankRow> own_;
  PendingReply ranking_, request_;
  Subscription following_, loadingOthers_;
};
