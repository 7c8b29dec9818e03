#pragma once

#include "rules/Ids.h"
#include "view/BaseItem.h"

// The card of a tank, around its own middle.
class TankItem : public BaseItem {
 public:
  explicit TankItem(TankId tank, bool fragment = false);
};

// The cards that layouts nest, by the nested node.
void showTankItem(Node& card, TankId tank, bool fragment = false);
// The catalogue's card also tells what all tanks gain from this one.
void showTankItem2(Node& card, TankId tank, bool obtained);
// The card in a set of tanks also tells whether this one has advanced far enough.
void showTankItem3(Node& card, TankId tank, bool obtained, bool advanced);
