#pragma once

#include "view/BaseView.h"

// Shows how far the update of the resource packs has come.
class Loader : public BaseView {
 public:
  Loader();
  void back() override {}

  void show(int total, int pack);  // in percent
};
