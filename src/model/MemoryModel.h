#pragma once

#include "engine/Subscription.h"

// Tells guests whom this device can't remember, before they begin and whenever it begins to fail.
class MemoryModel {
 public:
  MemoryModel();

 private:
  void look();

  Subscription clock_, retry_;
  bool told_ = false;
};
