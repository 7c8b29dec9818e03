#pragma once

#include "rules/AwardEntry.h"
#include "view/BaseView.h"

// One award out of several.
class ChoiceAwardDialog : public BaseDialog {
 public:
  // `choose` is told the award's place in the list, unless the screen that asks is gone.
  ChoiceAwardDialog(const AwardList& offered, std::function<void(int chosen)> choose);

 private:
  void mark(size_t chosen);

  std::vector<Node*> marks_;
  size_t chosen_ = 0;
};
