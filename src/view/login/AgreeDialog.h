#pragma once

#include "view/BaseView.h"

// What players agree to.
class AgreeDialog : public BaseDialog {
 public:
  AgreeDialog();
};
