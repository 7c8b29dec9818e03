#pragma once

#include "engine/Widget.h"

// Events that have an icon of their own in the city, beside the entry to all of them.
class ActivitiesIcons : public Node {
 public:
  ActivitiesIcons();
  void show();

 private:
  Widget& racing_;
};
