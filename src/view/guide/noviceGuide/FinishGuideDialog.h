#pragma once

#include "view/BaseView.h"

// Ends the novice guide. Only its button closes it.
class FinishGuideDialog : public BaseDialog {
 public:
  FinishGuideDialog();
  void back() override {}
};
