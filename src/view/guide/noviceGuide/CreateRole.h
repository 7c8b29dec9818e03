#pragma once

#include "engine/TextField.h"
#include "service/Requests.h"
#include "view/BaseView.h"

// A new commander's portrait and name.
class CreateRole : public BaseView {
 public:
  CreateRole();
  void back() override {}
  bool interruptible() const override { return false; }
  float messageDepth() const override { return 103; }  // below its high title

 private:
  void choose(int portrait);
  void drawName();
  void confirm();

  TextField& name_;
  std::string drawn_;
  int portrait_ = 0;
  Subscription breathing_;
  PendingReply offering_;
};
