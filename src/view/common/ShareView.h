#pragma once

#include <functional>

#include "view/BaseView.h"

// Invites the player to somewhere: "go now" leads there.
class ShareView : public BaseDialog {
 public:
  explicit ShareView(std::function<void()> go);
};
