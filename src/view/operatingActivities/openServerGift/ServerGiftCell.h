#pragma once

#include <functional>

#include "rules/ServerGift.h"
#include "view/BaseItem.h"

// One day's bag.
class ServerGiftCell : public BaseItem {
 public:
  static constexpr Size size{640, 146};

  ServerGiftCell(const ServerGift& gift, const Rung& rung, std::function<void()> claim);
};
