#pragma once

#include "view/BaseView.h"

// Tells that the login isn't valid any more; the way on is the login scene.
class BaseAlert2 : public BaseDialog {
 public:
  explicit BaseAlert2(bool playsElsewhere);
  void back() override;

 private:
  const bool playsElsewhere_;  // on another device
};
