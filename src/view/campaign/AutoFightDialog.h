#pragma once

#include "engine/Button.h"
#include "engine/ScrollView.h"
#include "manager/Game.h"
#include "rules/campaign/Checkpoint.h"
#include "service/Requests.h"
#include "view/BaseView.h"
#include "widget/Repeater.h"

// Wins a cleared checkpoint again, once, five or ten times in one go.
class AutoFightDialog : public BaseDialog {
 public:
  explicit AutoFightDialog(const Checkpoint& checkpoint);

 private:
  bool isLeft(int rounds) const;
  void showChoices();
  void choose(int row);
  void showPurpose();
  void sweep();
  void showRounds(std::vector<AwardList> rounds);
  void showRound(size_t round);

  const Checkpoint& checkpoint_;
  int row_ = 0;
  ScrollView& list_;
  std::vector<AwardList> rounds_;
  PendingReply request_;
  Repeater sweeping_{find<Button>("autoFightBtn"), [this] { sweep(); }};
  Subscription showing_;
  Subscription changed_ = user().onChange([this] { showChoices(); });
};
