#pragma once

#include "view/BaseView.h"

struct Unlock;

// Announces a feature that the commander's level has opened.
class FunctionOpenDialog : public BaseDialog {
 public:
  explicit FunctionOpenDialog(const Unlock& feature);
};
