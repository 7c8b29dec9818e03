#pragma once

#include "rules/AwardEntry.h"
#include "view/BaseView.h"

// What a claim has brought.
class AwardGetDialog : public BaseDialog {
 public:
  explicit AwardGetDialog(const AwardList& awards);
  void fit() override;
};
