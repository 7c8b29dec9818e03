#pragma once

#include "view/BaseItem.h"

struct Unlock;

// A feature to come, with the level that opens it.
class ItemCell : public BaseItem {
 public:
  explicit ItemCell(const Unlock& unlock);
};
