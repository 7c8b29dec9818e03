#pragma once

#include "view/BaseView.h"

// Where technology books come from.
class TechnologyHelpDialog : public BaseDialog {
 public:
  TechnologyHelpDialog();
};
