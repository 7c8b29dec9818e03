#pragma once

#include <functional>

#include "rules/event/LoginGift.h"
#include "view/BaseItem.h"

// One day of a login gift.
class LoginGiftCell : public BaseItem {
 public:
  static constexpr Size size{494, 152};

  LoginGiftCell(const LoginGift& gift, const Rung& rung, std::function<void()> claim);

 protected:
  // Takes another layout of the same nodes; the day's number has its place between its words.
  LoginGiftCell(std::string_view layout, Vec2 number, const LoginGift& gift, const Rung& rung,
                std::function<void()> claim);
};
