#pragma once

#include "rules/Ids.h"
#include "service/Requests.h"
#include "view/BaseView.h"

// What a chapter gives once all its scenes are cleared.
class ChapterRewardDialog : public BaseDialog {
 public:
  explicit ChapterRewardDialog(ChapterId chapter);

 private:
  void show();

  ChapterId chapter_;
  PendingReply claim_;
  Subscription changed_;
};
