#pragma once

#include "service/Requests.h"
#include "view/BaseView.h"

// The day's questions, one after the other.
class QuizDialog : public BaseDialog {
 public:
  QuizDialog();

 private:
  void begin();
  void goOn();
  void show();
  void showResult();
  void answer(int answer);

  bool isJudged_ = false;  // the result of the last answer is still on the screen
  PendingReply request_;
  Subscription next_, changed_;
};
