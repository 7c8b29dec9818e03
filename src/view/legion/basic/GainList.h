#pragma once

#include "service/Requests.h"
#include "view/template/ListDialog.h"

// What parties, mobilisations, dice and the boss have brought, to be collected at once.
class GainList : public ListDialog {
 public:
  GainList();

 private:
  PendingReply request_;
  Subscription changed_;
};
