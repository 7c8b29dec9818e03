#pragma once

#include <functional>
#include <string>

#include "engine/DoubleTap.h"
#include "engine/Geometry.h"
#include "engine/Subscription.h"

class Node;
class ScrollView;
class Widget;

// A touch, as the widget that holds it sees it.
struct Touch {
  enum class Phase : uint8_t { Began, Moved, Ended, Cancelled };
  Phase phase;
  Vec2 position, start;  // screen positions
  bool inside;           // whether the finger is on the widget
};

// Routes touches. The topmost touchable widget under the finger holds the touch until it ends. If
// the finger moves inside a list, the list scrolls instead and nothing is pressed.
class TouchRouter {
 public:
  void began(Node& root, Vec2 position);
  void moved(Vec2 position);
  void ended(Vec2 position);
  void cancel();

  // For a moment after a tap, another one at its place does nothing unless it hits a widget of the
  // same name: a double tap isn't meant for what comes to lie there. Call this where the screen, or
  // what the widget does, has changed: then not even the same one counts. After a change without a
  // tap no touch counts anywhere for as long.
  void changed() { doubleTap_.changed(); }
  // Something comes over the screen that nobody has asked for: touches that were meant for what lay
  // there don't count, not even right after a tap that has led here.
  void interrupted() { doubleTap_.interrupted(); }
  // The same, but only at the place of the last tap: what it asked for is done now, perhaps long
  // after it. A finger that taps on after a pair means each tap.
  void done() { doubleTap_.done(); }
  bool settles() const { return doubleTap_.settles(); }
  // Ends that moment, for scripts that press one thing after the other.
  void rest() { doubleTap_.rest(); }

  // Mouse wheel: `turns` to the right and up.
  static void wheel(Node& root, Vec2 position, Vec2 turns);

  // The topmost widget there that takes touches, or null.
  static Widget* at(Node& root, Vec2 position);

  void forget(const Widget& widget);  // called by the widget's destructor

  // Whether a finger presses something in that node: made anew, it would lose the tap. `released`
  // is called once no finger presses anything any more.
  bool holds(const Node& node) const;
  bool isHeld() const { return holder_; }
  Signal<> released;

  std::function<void()> onPress;  // called for every pressed widget, before its own handler
  std::function<void(const std::string& whyNot)> onRefused;  // called for every disabled button
  Signal<const Widget&> tapped;  // a touch has ended on the widget, with or without a handler

 private:
  void scroll(ScrollView& list, Vec2 from);
  void release(Vec2 position);
  void tell(Widget& widget, Touch::Phase phase, Vec2 position, bool inside) const;

  Node* root_ = nullptr;        // valid only while holder_ or list_ stands below it
  Widget* holder_ = nullptr;    // widget under the finger
  ScrollView* list_ = nullptr;  // list that the finger scrolls
  Widget* left_ = nullptr;  // what the finger touched before it scrolled, if that can be dragged
  bool isDragged_ = false;  // it has taken that out of the list
  Vec2 start_, last_;

  DoubleTap doubleTap_;
};

TouchRouter& touches();
