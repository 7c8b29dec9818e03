#pragma once

#include "view/BaseView.h"

// The opening that a new commander sees: a few pictures with a line each. A tap goes on.
class CGView : public BaseView {
 public:
  CGView();
  void back() override {}
  bool interruptible() const override { return false; }

 private:
  void next();

  size_t page_ = 0;
  Subscription turning_;
};
