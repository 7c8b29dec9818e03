#pragma once

#include <functional>

#include "view/BaseItem.h"

// The header of a full screen whose layout has no exit: its title, the way back and the way home.
class ViewStyle1 : public BaseItem {
 public:
  ViewStyle1(std::string_view title, std::function<void()> leave, std::function<void()> home);

  void fit();  // hangs it from the top of the screen
};
