#pragma once

#include "view/BaseView.h"

// Chooses the district that will be entered, or gives it to whoever asked.
class DistrictDialog : public BaseDialog {
 public:
  explicit DistrictDialog(std::function<void(int)> picked = {});

 private:
  void pick(int district);

  std::function<void(int)> picked_;
};
