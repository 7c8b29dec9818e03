#pragma once

#include "view/BaseItem.h"

// The player's energy; touching it offers more.
class EnergyNode : public BaseItem {
 public:
  EnergyNode();
};

// Fills a layout that has an `energyTxt` and an `addEnergyBtn` of its own.
void showEnergy(Node& parent);
