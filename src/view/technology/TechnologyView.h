#pragma once

#include "view/BaseView.h"

// The four templates, each the way to its technologies or its armament.
class TechnologyView : public BaseView {
 public:
  TechnologyView();

 private:
  void show();

  Subscription changed_;
};
