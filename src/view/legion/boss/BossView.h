#pragma once

#include "service/Requests.h"
#include "view/template/FieldView.h"

// The boss that the whole legion wears down in a week.
class LegionBossView : public FieldView {
 public:
  LegionBossView();

 private:
  void show();
  bool mayFight() const;
  void fight();

  PendingReply request_;
  Subscription changed_;
};
