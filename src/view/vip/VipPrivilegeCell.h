#pragma once

#include <functional>

#include "rules/Vip.h"
#include "view/BaseItem.h"

// One VIP level: what it brings, and its gift.
class VipPrivilegeCell : public BaseItem {
 public:
  VipPrivilegeCell(const VipLevel& level, std::function<void()> claim);
};
