#pragma once

#include "view/BaseView.h"

// Diamonds are short: offers to recharge.
class DiamondDialog : public BaseDialog {
 public:
  DiamondDialog();
};
