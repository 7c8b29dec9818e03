#pragma once

#include "rules/AwardEntry.h"
#include "view/BaseView.h"

// What a claim has brought.
class AwardGetDialog : public BaseDialog {
 public:
  explicit AwardGetDialog(const AwardList& awards);
  void fit() override;
  void back() override;  // lets the awards fly to their counters
  float messageDepth() const override;

 private:
  const AwardList awards_;
};
