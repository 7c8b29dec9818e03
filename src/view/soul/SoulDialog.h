#pragma once

#include <vector>

#include "rules/garage/WarSoul.h"
#include "service/Requests.h"
#include "view/template/ListDialog.h"

// The war souls in store, to turn into fragments.
class SoulDialog : public ListDialog {
 public:
  SoulDialog();

 private:
  void showAll();
  std::unique_ptr<Node> rowOf(int row);
  void dissolveSpare();
  void dissolve(const SoulCounts& souls);

  std::vector<int> souls_;
  PendingReply request_;
  Subscription changed_;
};
