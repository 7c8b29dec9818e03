#pragma once

#include <functional>
#include <string>

#include "view/BaseView.h"

// Says why the resource packs can't be updated, or why the game can't go on.
class Error : public BaseDialog {
 public:
  Error(const std::string& reason, std::function<void()> giveUp, std::function<void()> retry);
  void back() override {}
  void setTitle(const std::string& title);
};
