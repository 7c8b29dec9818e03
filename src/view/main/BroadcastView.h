#pragma once

#include <deque>

#include "rules/talk/Broadcast.h"
#include "view/BaseItem.h"

class Text;

// The strip on which news run through, one after the other. It is there only while there are any,
// and they wait while the city is out of sight.
class BroadcastView : public BaseItem {
 public:
  static constexpr float width = 686;

  BroadcastView();

  void setInSight(bool inSight);

 private:
  void take(const Broadcast& news);
  void next();
  void run(float seconds);

  Node& window_;
  Text& text_;
  std::deque<Broadcast> waiting_;
  bool inSight_ = true;
  bool busy_ = false;
  Subscription arriving_, running_;
};
