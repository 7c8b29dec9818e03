#pragma once

#include <functional>

#include "rules/Offer.h"
#include "view/BaseItem.h"

// A tank of the factory on its stand, with its price.
class TankShopCell : public BaseItem {
 public:
  TankShopCell(const Offer& offer, std::function<void()> exchange);
};
