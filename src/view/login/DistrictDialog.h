#pragma once

#include "view/BaseView.h"

// Chooses the district that will be entered.
class DistrictDialog : public BaseDialog {
 public:
  DistrictDialog();

 private:
  void pick(int district);
};
