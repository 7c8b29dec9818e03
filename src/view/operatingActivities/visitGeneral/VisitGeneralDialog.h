#pragma once

#include "rules/event/VisitGeneral.h"
#include "service/Requests.h"
#include "view/BaseView.h"

// Three generals to visit for diamonds, each with awards of his own.
class VisitGeneralDialog : public BaseDialog {
 public:
  VisitGeneralDialog();

 private:
  void show();
  void visit(const General& general);

  Text* visitsLeft_;
  PendingReply visit_;
  Subscription following_;
};
