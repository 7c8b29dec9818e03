#pragma once

#include "view/BaseView.h"

// Chooses the district to enter, or passes the choice to `picked`.
class DistrictDialog : public BaseDialog {
 public:
  explicit DistrictDialog(std::function<void(int)> picked = {});

 private:
  void pick(int district);

  std::function<void(int)> picked_;
};
