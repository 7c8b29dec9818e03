#pragma once

#include "view/operatingActivities/loginGift/LoginGiftCell.h"

// One day's bag.
class ServerGiftCell : public LoginGiftCell {
 public:
  static constexpr Size size{640, 146};

  ServerGiftCell(const LoginGift& gift, const Rung& rung, std::function<void()> claim)
      : LoginGiftCell("view/operatingActivities/openServerGift/ServerGiftCell", {130, 124}, gift,
                      rung, std::move(claim)) {}
};
