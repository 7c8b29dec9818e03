#pragma once

#include "view/BaseItem.h"

// What one supply brought.
struct SupplyGain {
  int64_t exp = 0, silver = 0;
  int percent = 100;
};

class SupplyAwardCell : public BaseItem {
 public:
  static constexpr float height = 42;
  explicit SupplyAwardCell(const SupplyGain& gain);
};
