#pragma once

#include "view/BaseView.h"

// Covers the screen while the client loads.
class Loading : public BaseView {
 public:
  Loading() : BaseView("view/common/Loading") {}
  void back() override {}
};
