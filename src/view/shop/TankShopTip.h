#pragma once

#include <memory>

#include "engine/Node.h"
#include "rules/Offer.h"

// Asks whether to buy a tank for what it costs, as the content of an alert.
struct TankShopTip {
  std::unique_ptr<Node> content;
  Size size;
};
TankShopTip tankShopTip(const Offer& offer);
