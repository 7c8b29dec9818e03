#pragma once

#include "engine/Node.h"

// The life of the town: now and then one of the player's own tanks comes down the road to the
// square and leaves again. In between nothing moves, so that an idle city costs nothing.
class MainViewAnimationFactory {
 public:
  explicit MainViewAnimationFactory(Node& container);

 private:
  void patrol();

  Node& container_;
  Subscription timetable_;
  size_t patrols_ = 0;
};
