#pragma once

#include "rules/garage/Equipment.h"
#include "view/BaseItem.h"

// The suit that a piece belongs to. What the pieces worn with it don't bring yet is pale. Stands up
// from its origin.
class SuitCell : public BaseItem {
 public:
  // `worn`: the equipment of the tank that carries the piece.
  SuitCell(const EquipSuit& suit, const Outfit& worn);

  float height() const { return 258; }
  float below() const { return below_; }  // how far it reaches below its origin

 private:
  float below_ = 0;
};
