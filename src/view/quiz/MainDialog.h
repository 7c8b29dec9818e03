#pragma once

#include "service/Requests.h"
#include "view/BaseView.h"

// The day's questions, one after the other.
class QuizDialog : public BaseDialog {
 public:
  QuizDialog();

 private:
  void show();
  void showResult();
  void answer(int answer);

  bool isJudged_ = false;  // the last answer still shows
  PendingReply request_;
  Subscription next_;
};
