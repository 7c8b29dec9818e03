#pragma once

#include <functional>

#include "view/BaseView.h"

// How often to arm in one go: three cards.
class TechnologyDetailNewSelectDialog : public BaseDialog {
 public:
  explicit TechnologyDetailNewSelectDialog(std::function<void(int count)> chosen);
};
