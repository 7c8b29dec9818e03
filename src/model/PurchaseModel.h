#pragma once

#include "engine/Subscription.h"

// What the player has just done, bought or drawn may cost more the next time, or cost something
// only then: the second tap of a pair isn't meant for that.
class PurchaseModel {
 public:
  PurchaseModel();

 private:
  Subscription done_;
};
