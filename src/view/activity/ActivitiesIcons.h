#pragma once

#include <utility>
#include <vector>

#include "engine/Widget.h"

class TimedEvent;

// Events that have an icon of their own in the city, beside the entry to all of them.
class ActivitiesIcons : public Node {
 public:
  ActivitiesIcons();
  void show();

 private:
  std::vector<std::pair<const TimedEvent*, Widget*>> icons_;
  Subscription passing_;
};
