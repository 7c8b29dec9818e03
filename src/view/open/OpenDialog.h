#pragma once

#include "view/BaseView.h"

// The features that open at higher commander levels, the next one first.
class OpenDialog : public BaseDialog {
 public:
  OpenDialog();
};
