#pragma once

#include <functional>
#include <vector>

#include "rules/Offer.h"
#include "view/BaseItem.h"

// One thing on sale.
struct ExchangeItem {
  Offer offer;
  bool soldOut = false;
  std::function<void()> tapped;
};

// Two of them, one above the other.
class ExchangeCell : public BaseItem {
 public:
  static constexpr Size size{268, 399};

  explicit ExchangeCell(const std::vector<ExchangeItem>& goods);
};
