#pragma once

#include "rules/event/VisitGeneral.h"
#include "service/Requests.h"
#include "view/BaseView.h"

// Three generals, each of whom has something for a visitor with diamonds.
class VisitGeneralDialog : public BaseDialog {
 public:
  VisitGeneralDialog();

 private:
  void show();
  void visit(const General& general);

  PendingReply visit_;
  Subscription changed_, passing_;
};
