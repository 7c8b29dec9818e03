#pragma once

#include <functional>

#include "rules/LoginGift.h"
#include "view/BaseItem.h"

// One day of the login gift.
class LoginGiftCell : public BaseItem {
 public:
  static constexpr Size size{494, 152};

  LoginGiftCell(const LoginGift& gift, std::function<void()> claim);
};
