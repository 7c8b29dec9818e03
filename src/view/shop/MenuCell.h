#pragma once

#include <functional>

#include "view/BaseItem.h"

// A card of the shop hub: a large picture that leads to one shop.
class MenuCell : public BaseItem {
 public:
  MenuCell(std::string_view picture, std::string_view name, std::function<void()> open);
};
