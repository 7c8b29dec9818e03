#pragma once

#include <set>
#include <vector>

#include "rules/garage/Crew.h"
#include "service/Requests.h"
#include "view/template/ListDialog.h"

// Raises a crew member by spending others.
class PassengerDialog : public ListDialog {
 public:
  explicit PassengerDialog(PieceId member);

 private:
  void showAll();
  std::unique_ptr<Node> rowOf(int row);
  void chooseSpare();
  void ask();
  void raise();

  PieceId member_;
  std::vector<PieceId> others_;  // members without a duty, who can be spent
  std::set<PieceId> spent_;
  PendingReply request_;
  Subscription changed_;
};
