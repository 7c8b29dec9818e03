#pragma once

#include <optional>
#include <string>

#include "engine/Geometry.h"
#include "engine/Subscription.h"

class Widget;

// Tells which touches come too late: they were meant for what lay there before. Those are, for a
// moment after
//   a tap                   others at its place, unless they hit a widget of the same name;
//   what a tap has changed  all at its place;
//   a change without a tap  all.
class DoubleTap {
 public:
  void begins(const Widget* hit, Vec2 place);  // each touch, before it is asked about
  bool isLate(const Widget* hit, Vec2 place) const;
  void tapped(const Widget& widget, Vec2 place);

  void changed();
  void interrupted();
  void done();
  bool settles() const { return bool(moment_); }
  void rest() { moment_.end(); }

 private:
  void wait(float seconds);

  Subscription moment_;               // runs while touches may be late
  std::optional<Vec2> place_;         // of the last tap; none if something changed without one
  std::optional<std::string> again_;  // what may be tapped again there. A list may have made its
                                      // rows anew since, so it is known by its name

  // Touches in quick succession on the same widget, the one under way included.
  int row_ = 0;
  std::string rowOn_;  // the widget's name
  Vec2 began_;         // the last of them
  Subscription goesOn_;
};
