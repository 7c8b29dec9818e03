#pragma once

#include <functional>

#include "rules/Offer.h"
#include "view/BaseItem.h"

// One of the prop shop's goods in its strip. A tap selects it.
class PropShopCell : public BaseItem {
 public:
  PropShopCell(const Offer& offer, std::function<void()> select);

  void setSelected(bool selected) { find("light").setVisible(selected); }
};
