#pragma once

#include "rules/Holdings.h"
#include "view/BaseItem.h"

// Fills the nodes that tell what a piece of equipment is and gives.
void showEquip(Node& layout, const OwnedEquip& piece);

// What a piece of equipment is and gives, and what its next level costs. Hangs down from its
// origin.
class EquipBaseInfo : public BaseItem {
 public:
  explicit EquipBaseInfo(const OwnedEquip& piece);

  float height() const { return height_; }

 private:
  float height_;
};
