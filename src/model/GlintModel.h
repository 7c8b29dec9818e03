#pragma once

#include "engine/Subscription.h"

// Lets light pass over buttons that claim something, a few times after their screen has come up.
class GlintModel {
 public:
  GlintModel();

 private:
  int left_ = 0;
  Subscription topChanged_, passing_;
};
