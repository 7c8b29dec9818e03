#pragma once

#include "rules/garage/Crew.h"
#include "service/Requests.h"
#include "view/template/ListDialog.h"

// Draws crew members, for silver or for diamonds.
class RecruitDialog : public ListDialog {
 public:
  RecruitDialog();

 private:
  std::unique_ptr<Node> rowOf(CrewPool pool);
  void recruit(CrewPool pool, int count);
  void showRoom();

  PendingReply request_;
  Subscription changed_;
};
