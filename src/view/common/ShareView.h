#pragma once

#include <functional>

#include "view/BaseView.h"

// Invites the player somewhere: "go now" leads there.
class ShareView : public BaseDialog {
 public:
  explicit ShareView(std::string_view invitation, std::function<void()> go);
};
