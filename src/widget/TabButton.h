#pragma once

#include "view/BaseItem.h"

// A tab with its name. Its bottom left corner is its origin.
class TabButton : public BaseItem {
 public:
  enum class Width { Wide = 1, Medium, Narrow };  // 184, 155 and 150
  TabButton(Width width, std::string_view title);

  Button& button() { return layout().find<Button>("button"); }
};
