#pragma once

#include "service/Requests.h"
#include "view/template/ListDialog.h"

// The log of raids, with their fights to watch again.
class PlunderLogDialog : public ListDialog {
 public:
  PlunderLogDialog();

 private:
  PendingReply request_;
  Subscription changed_;
};
