#pragma once

#include "rules/Holdings.h"
#include "view/BaseItem.h"

// Fills the nodes that show a piece's alloys.
void showAlloys(Node& layout, const OwnedEquip& piece);

// The alloys in a piece of equipment. A tap on a slot changes its one. Stands up from its origin.
class AlloyCell : public BaseItem {
 public:
  static constexpr float height = 250;

  AlloyCell(PieceId id, const OwnedEquip& piece);
};
