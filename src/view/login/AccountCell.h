#pragma once

#include <functional>
#include <string>

#include "view/BaseItem.h"

// One remembered account of the login panel's drop-down.
class AccountCell : public BaseItem {
 public:
  static constexpr float height = 60;
  AccountCell(const std::string& account, std::function<void()> choose);
};
