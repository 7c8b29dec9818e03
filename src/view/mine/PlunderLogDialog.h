#pragma once

#include "service/Requests.h"
#include "view/template/ListDialog.h"

// Who has raided whom, with the fights to be watched again.
class PlunderLogDialog : public ListDialog {
 public:
  PlunderLogDialog();

 private:
  PendingReply request_;
  Subscription changed_;
};
