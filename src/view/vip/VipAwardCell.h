#pragma once

#include "rules/Vip.h"
#include "view/BaseItem.h"

class VipAwardCell : public BaseItem {
 public:
  explicit VipAwardCell(const VipDaily& level);
};
