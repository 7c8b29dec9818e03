#pragma once

#include "service/Requests.h"
#include "view/template/ListDialog.h"

// Who has raided whom, with the fights to be watched again.
class PlunderLogDialog : public ListDialog {
 public:
  PlunderLogDialog();

 private:
  void watch(int64_t fight);

  PendingReply request_;
  Subscription changed_;
};
