#pragma once

#include "view/BaseItem.h"

// How many raids are left, and when the next one comes back.
class OilList : public BaseItem {
 public:
  OilList();
  static constexpr Size size{430, 67};

 private:
  void show();
  Subscription following_;
};
