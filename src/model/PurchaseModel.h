#pragma once

#include <cstdint>

#include "engine/Subscription.h"

// What has cost diamonds may cost more the next time: a double tap pays only once.
class PurchaseModel {
 public:
  PurchaseModel();

 private:
  int64_t diamonds_ = 0;
  Subscription changed_;
};
