#pragma once

#include "view/BaseView.h"

// Tells that the login isn't valid any more; the way on is the login scene.
class BaseAlert2 : public BaseDialog {
 public:
  explicit BaseAlert2(bool playsElsewhere);  // on another device
  void back() override;
};
