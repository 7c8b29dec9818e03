#pragma once

#include "engine/Subscription.h"

class Node;

// Whether it is such a button.
bool claims(const Node& control);

// Lets light pass over buttons that claim something, a few times after their screen has come up.
class GlintModel {
 public:
  GlintModel();

 private:
  int left_ = 0;
  Subscription topChanged_, passing_;
};
